/*
 * Lets the user pick a paragraph style, with each name in the list drawn in a preview of its look.
 * `listStyleOptions` turns the document's styles into options; an option's id is what is selected
 * and reported, its name is what is read.
 */
import "./StylePicker.css";
import { type CSSProperties, memo, useMemo } from "react";
import type { Style } from "../../../model/styleDefinitions";
import { cn } from "../../../ui/cn";
import {
  Select,
  SelectContent,
  SelectItem,
  SelectTrigger,
  SelectValue,
} from "../../../ui/select/Select";
import { getStylePreviewCSS, listStyleOptions, type StyleOption } from "../options/styles";

interface StylePickerProps {
  /** The id of a paragraph style. */
  value?: string;
  onChange?: (styleId: string) => void;
  /** Those of the document. */
  styles?: readonly Style[];
  disabled?: boolean;
  className?: string;
  /** Pixels or a CSS length. */
  width?: number | string;
}

export const StylePicker = memo(function StylePicker(props: StylePickerProps) {
  const { value, onChange, styles, disabled, className, width = 120 } = props;
  // Rebuilt only when `styles` is another array, so callers should keep the same one between
  // renders.
  const options = useMemo(() => listStyleOptions(styles), [styles]);
  const styleId = value || "Normal";
  // Finds nothing for a style that the options lack; the trigger then shows the bare id.
  const current = options.find((option) => option.styleId === styleId);
  return (
    <Select value={styleId} disabled={disabled} onValueChange={(picked) => onChange?.(picked)}>
      <SelectTrigger
        aria-label="Select paragraph style"
        className={cn("ui-select--small", "docx-style-picker", className)}
        style={{ width }}
      >
        <SelectValue>{current?.name ?? styleId}</SelectValue>
      </SelectTrigger>
      <SelectContent className="docx-styles">
        <StyleItems options={options} />
      </SelectContent>
    </Select>
  );
});

/** Made only while the list is open: a document can have hundreds of styles. */
const StyleItems = ({ options }: { options: readonly StyleOption[] }) =>
  options.map((option) => (
    <SelectItem key={option.styleId} value={option.styleId}>
      <span className="docx-styles__name" style={previewStyle(option)}>
        {option.name}
      </span>
    </SelectItem>
  ));

/**
 * Takes `color` out of the inline style and hands it over as a custom property, so that the
 * stylesheet can decide where to apply it. The cast is needed because `CSSProperties` does not
 * know custom properties.
 */
function previewStyle(option: StyleOption) {
  const { color, ...look } = getStylePreviewCSS(option);
  return { ...look, "--docx-style-color": color } as CSSProperties;
}
