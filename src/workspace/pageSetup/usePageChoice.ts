import { useState } from "react";
import { TWIPS_PER_INCH } from "../../model/units";
import type { DocxPageInfo, PageMarginChoice } from "./manuscriptPages";
import { PAGE_SIZE_PRESETS } from "./pageSizePresets";

/** Stands for a size that is none of the presets. */
export const CUSTOM_PRESET_ID = "__custom__";

/** The page as the author chooses it, beginning with that of the manuscript. */
export function usePageChoice(current: DocxPageInfo) {
  const [presetId, setPresetId] = useState(current.presetId ?? CUSTOM_PRESET_ID);
  const [orientation, setOrientation] = useState(current.orientation);
  const [margins, setMargins] = useState<PageMarginChoice>(() => {
    const { top, right, bottom, left } = current.margins;
    return {
      top: top ?? TWIPS_PER_INCH,
      right: right ?? TWIPS_PER_INCH,
      bottom: bottom ?? TWIPS_PER_INCH,
      left: left ?? TWIPS_PER_INCH,
    };
  });

  const preset = PAGE_SIZE_PRESETS.find(({ id }) => id === presetId);
  const upright = preset && { width: preset.widthTwips, height: preset.heightTwips };
  const lying = preset && { width: preset.heightTwips, height: preset.widthTwips };
  const size = (orientation === "landscape" ? lying : upright) ?? {
    width: current.widthTwips,
    height: current.heightTwips,
  };
  return {
    preset,
    presetId,
    setPresetId,
    orientation,
    setOrientation,
    margins,
    setMargins,
    /** Of the page as it will lie; twips. */
    size,
  };
}
