/*
 * Lets the user pick a font from a list grouped by category. The incoming value is first reduced
 * to a display name, which is both the selected item and the trigger's text; a pick is reported by
 * that same kind of name. Each entry can be drawn in its own family as a preview.
 */
import { memo } from "react";
import { cn } from "../../../ui/cn";
import {
  Select,
  SelectContent,
  SelectGroup,
  SelectItem,
  SelectLabel,
  SelectSeparator,
  SelectTrigger,
  SelectValue,
} from "../../../ui/select/Select";
import { resolveFontFamily } from "../../schema/marks/fontMapping";
import { DEFAULT_FONTS, displayFontName, FONT_GROUPS, type FontOption } from "../options/fonts";

interface FontPickerProps {
  /** A font's name or a CSS list of families. */
  value?: string;
  /** Is told the font's name. */
  onChange?: (name: string) => void;
  /**
   * Names serve as keys and item values, so they must differ. A font is listed under the group
   * with its category, so the category has to occur in `FONT_GROUPS`.
   */
  fonts?: readonly FontOption[];
  disabled?: boolean;
  className?: string;
  placeholder?: string;
  /** The least width: pixels or a CSS length. */
  width?: number | string;
  showPreview?: boolean;
}

export const FontPicker = memo(function FontPicker(props: FontPickerProps) {
  const { value, onChange, fonts = DEFAULT_FONTS, disabled, className } = props;
  const { placeholder = "Arial", width = 120, showPreview = true } = props;
  // `||` rather than a default, so that an empty string takes the placeholder too.
  const name = displayFontName(value || placeholder, fonts);
  return (
    <Select
      value={name}
      disabled={disabled}
      onValueChange={(picked) => {
        // The name shown may be one that `fonts` lacks; a pick is passed on only if the list holds
        // it.
        if (fonts.some((font) => font.name === picked)) onChange?.(picked);
      }}
    >
      <SelectTrigger
        aria-label="Select font family"
        className={cn("ui-select--small", className)}
        style={{ minWidth: width }}
      >
        <SelectValue>{name}</SelectValue>
      </SelectTrigger>
      <SelectContent style={{ maxHeight: 300 }}>
        {FONT_GROUPS.map(({ category, label }, index) => {
          const members = fonts.filter((font) => font.category === category);
          // Without this, a category with no fonts would leave a bare label.
          if (members.length === 0) return null;
          return (
            <SelectGroup key={category} aria-label={label}>
              {index > 0 && <SelectSeparator />}
              <SelectLabel>{label}</SelectLabel>
              {members.map((font) => (
                <SelectItem key={font.name} value={font.name}>
                  <span style={showPreview ? { fontFamily: previewFamily(font) } : undefined}>
                    {font.name}
                  </span>
                </SelectItem>
              ))}
            </SelectGroup>
          );
        })}
      </SelectContent>
    </Select>
  );
});

/** A font that the machine lacks looks as it does on the pages. */
const previewFamily = ({ name, fontFamily }: FontOption) =>
  `${resolveFontFamily(name).cssFallback}, ${fontFamily}`;
