/*
 * Lets the user choose a line spacing from a list of options. The values are numbers outside but
 * strings within `Select`, so they are converted on the way in and back on the way out: 360
 * becomes "360" and is reported as 360.
 */
import { memo } from "react";
import { cn } from "../../../ui/cn";
import { IconLineSpacing } from "../../../ui/icons/iconMap";
import {
  Select,
  SelectContent,
  SelectGroup,
  SelectItem,
  SelectLabel,
  SelectSeparator,
  SelectTrigger,
} from "../../../ui/select/Select";
import { DEFAULT_OPTIONS, type LineSpacingOption } from "../options/paragraphs";

interface LineSpacingPickerProps {
  /** In 240ths of a line, as `onChange` is told it. */
  value?: number;
  onChange?: (twipsValue: number) => void;
  /**
   * Each `twipsValue` serves as key and item value, so no two options may share one.
   */
  options?: readonly LineSpacingOption[];
  disabled?: boolean;
  className?: string;
}

export const LineSpacingPicker = memo(function LineSpacingPicker(props: LineSpacingPickerProps) {
  const { value, onChange, options = DEFAULT_OPTIONS, disabled, className } = props;
  // The match is exact: a missing value, or one between two options, is shown as the first option,
  // and nothing is reported for it.
  const current = options.find(({ twipsValue }) => twipsValue === value) ?? options[0];
  const title = `Line spacing: ${current?.label}`;
  return (
    <Select
      value={String(current?.twipsValue)}
      disabled={disabled}
      onValueChange={(picked) => onChange?.(Number(picked))}
    >
      <SelectTrigger
        title={title}
        aria-label={title}
        className={cn("ui-select--small", "ui-select--icon", className)}
      >
        <IconLineSpacing />
      </SelectTrigger>
      <SelectContent>
        {options.map(({ label, twipsValue }) => (
          <SelectItem key={twipsValue} value={String(twipsValue)}>
            {label}
          </SelectItem>
        ))}
        <SelectSeparator />
        <SelectGroup>
          <SelectLabel>Paragraph spacing</SelectLabel>
        </SelectGroup>
      </SelectContent>
    </Select>
  );
});
