/*
 * Lets the user choose a text, highlight or border colour from a popup whose trigger shows the
 * present colour as a bar. Picks from the theme matrix, the standard row, the custom field and the
 * entry without a colour all reach `onPick` as a `ColorValue`; `report` turns that into what the
 * mode's handler takes, and the popup closes. The typed digits are held by the outer component and
 * follow the current colour through `useCustomColor`.
 */
import "../../../ui/Field.css";
import "./AdvancedColorPicker.css";
import { memo, useMemo, useState } from "react";
import { resolveHighlightColor } from "../../../model/colors";
import type { ColorValue } from "../../../model/formatting";
import type { Theme } from "../../../model/theme";
import { generateThemeTintShadeMatrix } from "../../../model/themeColorMatrix";
import { Button } from "../../../ui/Button";
import { cn } from "../../../ui/cn";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { Popup } from "../../../ui/Popup";
import {
  type ColorMode,
  isHexColor,
  isLightColor,
  resolveCurrentColor,
  withoutHash,
} from "../options/colors";
import { StandardColorRow, ThemeColorMatrix } from "./colorGrids";

/** Highlights are told as six hex digits or "none", all other colours as records. */
type ColorHandler =
  | { mode: "highlight"; onChange?: (color: string) => void }
  | { mode: "text" | "border"; onChange?: (color: ColorValue) => void };

type AdvancedColorPickerProps = ColorHandler & {
  /** As text with or without "#"; a highlight also by its name. */
  value?: ColorValue | string;
  theme?: Theme | null;
  disabled?: boolean;
  title?: string;
  /** The name of a symbol. */
  icon?: string;
  /** What the first entry says: the one without a colour. */
  autoLabel?: string;
};

/**
 * Defaults for props left undefined. `satisfies` makes a mode without an entry a type error.
 */
const MODES = {
  text: { title: "Font Color", icon: "format_color_text", autoLabel: "Automatic" },
  highlight: { title: "Text Highlight Color", icon: "ink_highlighter", autoLabel: "No Color" },
  border: { title: "Border Color", icon: "border_color", autoLabel: "Automatic" },
} satisfies Record<ColorMode, object>;

export const AdvancedColorPicker = memo(function AdvancedColorPicker(
  props: AdvancedColorPickerProps,
) {
  const { mode, value, theme, disabled } = props;
  const { title = MODES[mode].title, icon = MODES[mode].icon } = props;
  const { autoLabel = MODES[mode].autoLabel } = props;
  const current = resolveCurrentColor(value, mode, theme);
  // Transparent would leave the bar invisible, so it is drawn white, with the outline that light
  // colours get too.
  const isTransparent = current === "transparent";
  const [custom, setCustom] = useCustomColor(withoutHash(current));

  // Reads `props.mode`, not the destructured `mode`, so that TypeScript narrows `props.onChange`
  // to the matching signature. A highlight keeps just the hex: a theme pick loses its slot and
  // tint, and `{ auto: true }`, which has no `rgb`, becomes "none".
  const report = (color: ColorValue) => {
    if (props.mode === "highlight") props.onChange?.(color.rgb ?? "none");
    else props.onChange?.(color);
  };
  return (
    <Popup
      label={`${title} picker`}
      className="docx-color-picker"
      trigger={
        <Button
          variant="ghost"
          size="icon-sm"
          className="ui-tool ui-tool--opens docx-color-trigger"
          title={title}
          aria-label={title}
          disabled={disabled}
        >
          <span>
            <MaterialSymbol name={icon} size={18} />
            <i
              className={cn(
                "docx-color-trigger__bar",
                (isTransparent || isLightColor(current)) && "is-outlined",
              )}
              style={{ background: isTransparent ? "#ffffff" : current }}
            />
          </span>
          <MaterialSymbol name="arrow_drop_down" size={14} />
        </Button>
      }
    >
      {(close) => (
        <ColorPanel
          mode={mode}
          autoLabel={autoLabel}
          selectedColor={highlightColorOf(value, mode) || value}
          theme={theme}
          custom={custom}
          setCustom={setCustom}
          onPick={(color) => {
            report(color);
            close();
          }}
        />
      )}
    </Popup>
  );
});

/**
 * Gives false outside highlight mode and for a record; the caller's `||` then falls back to the
 * raw value.
 */
const highlightColorOf = (value: ColorValue | string | undefined, mode: ColorMode) =>
  mode === "highlight" && typeof value === "string" && resolveHighlightColor(value);

/** What is being typed, until the text has another colour. */
function useCustomColor(current: string) {
  const [custom, setCustom] = useState("");
  const [known, setKnown] = useState<string>();
  // State is set during rendering, and this comparison ends the repeat: React renders again at
  // once with `known` equal to `current`. Since `known` starts undefined, the first render already
  // fills the field, "ff0000" giving "FF0000". A current that is no hex colour leaves the digits
  // alone.
  if (current !== known) {
    setKnown(current);
    if (isHexColor(current)) setCustom(current.toUpperCase());
  }
  return [custom, setCustom] as const;
}

interface ColorPanelProps {
  mode: ColorMode;
  autoLabel: string;
  selectedColor?: ColorValue | string;
  theme?: Theme | null;
  /**
   * Typing is stripped to hex digits and cut at six, so a pasted "#1a2b3c4d" becomes "1a2b3c".
   */
  custom: string;
  setCustom: (digits: string) => void;
  /**
   * A theme pick carries its slot and its hex, with tint or shade present just when the cell has
   * one; standard and custom picks carry `rgb` alone.
   */
  onPick: (color: ColorValue) => void;
}

function ColorPanel(props: ColorPanelProps) {
  const { mode, autoLabel, selectedColor, theme, custom, setCustom, onPick } = props;
  const matrix = useMemo(() => generateThemeTintShadeMatrix(theme?.colorScheme), [theme]);
  const canApply = isHexColor(custom);
  return (
    <>
      <Button
        variant="ghost"
        size="small"
        className="docx-color-picker__none"
        onClick={() => onPick({ auto: true })}
      >
        <i className={cn(mode === "highlight" && "is-crossed")} />
        {autoLabel}
      </Button>
      <h3>Theme colors</h3>
      <ThemeColorMatrix
        matrix={matrix}
        selectedColor={selectedColor}
        theme={theme}
        onSelect={({ hex, themeSlot, tint, shade }) =>
          onPick({
            themeColor: themeSlot,
            rgb: hex,
            ...(tint && { themeTint: tint }),
            ...(shade && { themeShade: shade }),
          })
        }
      />
      <h3>Standard colors</h3>
      <StandardColorRow
        selectedColor={selectedColor}
        theme={theme}
        onSelect={(hex) => onPick({ rgb: hex })}
      />
      <h3>Custom color</h3>
      <form
        onSubmit={(event) => {
          event.preventDefault();
          if (!canApply) return;
          // Emptied before reporting; when the pick comes back as a different current colour,
          // `useCustomColor` fills the field again.
          setCustom("");
          onPick({ rgb: custom.toUpperCase() });
        }}
      >
        <i style={{ background: canApply ? `#${custom}` : undefined }} />
        <input
          className="ui-input"
          aria-label="Custom color, six hexadecimal digits"
          placeholder="RRGGBB"
          spellCheck={false}
          value={custom}
          onChange={({ target }) => setCustom(target.value.replace(/[^\dA-F]/gi, "").slice(0, 6))}
        />
        <Button type="submit" size="small" disabled={!canApply}>
          Apply
        </Button>
      </form>
    </>
  );
}
