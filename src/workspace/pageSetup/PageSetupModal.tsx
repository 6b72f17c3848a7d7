/*
 * Lets the author choose size, orientation and margins for a manuscript, beside a drawn preview,
 * and hands the choice to onApply. usePageChoice holds the choice, while `current` tells what the
 * manuscript has now. The Apply button only opens the confirmation; confirming runs `apply`, which
 * closes the dialog on success and otherwise shows one of the FAILURES. A manuscript with several
 * sections has its fields and Apply disabled from the start.
 */
import "./PageSetupModal.css";
import { type ReactNode, useState } from "react";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Notice } from "../../ui/Notice";
import { SelectField } from "../../ui/select/SelectField";
import { formatPageSize, formatTwips } from "./formatPageSize";
import { MarginField } from "./MarginField";
import type { DocxPageInfo, PageMarginChoice, PageOrientation } from "./manuscriptPages";
import { PageGraph } from "./PageGraph";
import { PageSetupConfirmation } from "./PageSetupConfirmation";
import { PAGE_SIZE_PRESETS } from "./pageSizePresets";
import { CUSTOM_PRESET_ID, usePageChoice } from "./usePageChoice";

interface PageSetupResult {
  /** The manuscript has the new page. */
  ok: boolean;
  /** It has not, since its sections may differ on purpose. */
  multiSection: boolean;
}

export interface PageSetupModalProps {
  current: DocxPageInfo;
  onClose: () => void;
  /**
   * May reject as well, which is told as a general failure. multiSection matters only when ok is
   * false.
   */
  onApply: (
    presetId: string,
    orientation: PageOrientation,
    margins: PageMarginChoice,
  ) => Promise<PageSetupResult>;
}

const ORIENTATIONS = [
  { value: "portrait", label: "Portrait" },
  { value: "landscape", label: "Landscape" },
] as const;

/**
 * Has the same shape as the disabled custom entry that may be put in front.
 */
const PRESETS = PAGE_SIZE_PRESETS.map(({ id, label }) => ({ value: id, label, disabled: false }));

/**
 * The order of the fields and of the lines under the preview; `side` is also the key into the
 * margins.
 */
const SIDES = [
  { side: "top", label: "Top" },
  { side: "right", label: "Right" },
  { side: "bottom", label: "Bottom" },
  { side: "left", label: "Left" },
] as const;

/** Size, orientation and margins of the pages of this manuscript. */
export function PageSetupModal({ current, onClose, onApply }: PageSetupModalProps) {
  const choice = usePageChoice(current);
  // `preset` may be missing: Apply is then disabled and the confirmation is not drawn.
  const { preset, orientation, margins, size } = choice;
  const [isApplying, setIsApplying] = useState(false);
  const [isConfirming, setIsConfirming] = useState(false);
  // One of the entries of FAILURES, or null when there is nothing to tell.
  const [status, setStatus] = useState<(typeof FAILURES)[keyof typeof FAILURES] | null>(null);
  // The gutter is not for the author to choose here. It only widens the left margin of the
  // preview, where an unknown one counts as 0: a left margin of 1440 with a gutter of 360 is drawn
  // as 1800.
  const {
    multiSection,
    margins: { gutter },
  } = current;
  const currentSize = formatPageSize(current.widthTwips, current.heightTwips);
  // Custom means that the size is known but has no preset. The select then gets a disabled entry
  // for it, so the present size can be shown but not picked again. A page of unknown size is not
  // custom and gets the presets alone.
  const isCustom = currentSize !== null && current.presetId === null;

  const apply = async () => {
    if (isApplying) return;
    // The confirmation goes first, so that "Applying…" and a later notice can be seen in the
    // dialog beneath it.
    setIsConfirming(false);
    setIsApplying(true);
    setStatus(null);
    try {
      // This multiSection is the answer's and hides the one taken from `current`. It tells a
      // refusal from a manuscript that could not be written.
      const { ok, multiSection } = await onApply(choice.presetId, orientation, margins);
      if (ok) onClose();
      else setStatus(multiSection ? FAILURES.refused : FAILURES.unreadable);
    } catch {
      // Whatever the rejection says is not shown; the author gets the general message.
      setStatus(FAILURES.failed);
    }
    // Reached after success and failure alike, because the catch does not throw again. Without it
    // Apply would stay disabled and no second try would be possible.
    setIsApplying(false);
  };

  // The two dialogs are siblings, so the confirmation can come and go while the choice beneath it
  // stays.
  return (
    <>
      <Dialog
        title="Page Setup"
        className="page-setup"
        closeLabel={null}
        onClose={onClose}
        actions={
          <>
            <Button variant="ghost" onClick={onClose}>
              Close
            </Button>
            <Button
              variant="filled"
              disabled={isApplying || multiSection || !preset}
              onClick={() => setIsConfirming(true)}
            >
              {isApplying ? "Applying…" : "Apply"}
            </Button>
          </>
        }
      >
        <Hint>
          Changes the physical page size and margins of this manuscript. It re-flows the editor and
          saves with the document — it does not change your account settings.
        </Hint>
        {multiSection && (
          <Notice type="warning">
            This manuscript has multiple sections (section breaks). Page setup can't be changed here
            — it would merge the sections on save. Remove section breaks first.
          </Notice>
        )}
        <p>
          <b>Current:</b> {currentSize ?? "unknown"}
          {isCustom ? " · custom size" : labelAfterDot(current.presetId)}
        </p>
        <div className="page-setup__columns">
          <div>
            <SelectField
              label="Page size"
              options={
                isCustom
                  ? [
                      { value: CUSTOM_PRESET_ID, label: `Custom — ${currentSize}`, disabled: true },
                      ...PRESETS,
                    ]
                  : PRESETS
              }
              disabled={multiSection}
              value={choice.presetId}
              onChange={choice.setPresetId}
            />
            <SelectField
              label="Orientation"
              options={ORIENTATIONS}
              disabled={multiSection}
              value={orientation}
              onChange={choice.setOrientation}
            />
            <fieldset>
              <legend>Margins</legend>
              {SIDES.map(({ side, label }) => (
                <MarginField
                  key={side}
                  label={label}
                  disabled={multiSection}
                  twips={margins[side]}
                  onChange={(twips) => choice.setMargins({ ...margins, [side]: twips })}
                />
              ))}
            </fieldset>
          </div>
          <div>
            <PageGraph {...size} margins={{ ...margins, left: margins.left + (gutter ?? 0) }} />
            {SIDES.map(({ side, label }) => (
              <Hint key={side}>
                {label}: {formatTwips(margins[side])}
              </Hint>
            ))}
          </div>
        </div>
        {status && <Notice type={status.type}>{status.text}</Notice>}
      </Dialog>
      {isConfirming && preset && (
        <PageSetupConfirmation
          geometry={{ preset, orientation, margins }}
          dimensions={formatPageSize(size.width, size.height)}
          onCancel={() => setIsConfirming(false)}
          onConfirm={apply}
        />
      )}
    </>
  );
}

/**
 * Read only when the component runs, so it can stand below it. `as const` keeps each type a
 * literal, from which the type of `status` is made.
 */
const FAILURES = {
  refused: {
    type: "warning",
    text: "This manuscript has multiple sections (section breaks). Changing page setup would merge them on save — a known editor limitation — so it's blocked here. Remove section breaks first.",
  },
  unreadable: {
    type: "error",
    text: "Couldn't parse the manuscript, so the page setup wasn't changed.",
  },
  failed: { type: "error", text: "Something went wrong applying the page setup." },
} as const;

/**
 * Null, or an id that no preset has, gives an empty string, so nothing follows the size.
 */
function labelAfterDot(presetId: string | null): string {
  const preset = PAGE_SIZE_PRESETS.find(({ id }) => id === presetId);
  return preset ? ` · ${preset.label}` : "";
}

const Hint = ({ children }: { children: ReactNode }) => (
  <p className="page-setup__hint">{children}</p>
);
