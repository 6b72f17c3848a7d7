/*
 * Lets the user choose a zoom level and reports it as a factor. `Select` works with strings, so
 * 1.5 goes in as "1.5" and is turned back into a number when picked.
 */
import { memo } from "react";
import { cn } from "../../../ui/cn";
import {
  Select,
  SelectContent,
  SelectItem,
  SelectTrigger,
  SelectValue,
} from "../../../ui/select/Select";
import { DEFAULT_ZOOM_LEVELS, labelZoom, type ZoomLevel } from "../options/zoomLevels";

interface ZoomControlProps {
  /** 1 is the size of the printed page. */
  value?: number;
  onChange?: (value: number) => void;
  /**
   * The values serve as keys and must differ.
   */
  levels?: readonly ZoomLevel[];
  disabled?: boolean;
  className?: string;
  /** As it stands in bars. */
  compact?: boolean;
}

export const ZoomControl = memo(function ZoomControl(props: ZoomControlProps) {
  const { value = 1, onChange, levels = DEFAULT_ZOOM_LEVELS, disabled, className } = props;
  const { compact = false } = props;
  // Worked out apart from the items, as the trigger's text and as part of its accessible name, so
  // it is there before the list has been opened.
  const label = labelZoom(value, levels);
  return (
    <Select
      value={String(value)}
      disabled={disabled}
      onValueChange={(picked) => onChange?.(Number(picked))}
    >
      <SelectTrigger
        aria-label={`Zoom: ${label}`}
        className={cn(compact && "ui-select--small", className)}
        style={{ minWidth: compact ? 55 : 70 }}
      >
        <SelectValue placeholder="100%">{label}</SelectValue>
      </SelectTrigger>
      <SelectContent>
        {levels.map((level) => (
          <SelectItem key={level.value} value={String(level.value)}>
            {level.label}
          </SelectItem>
        ))}
      </SelectContent>
    </Select>
  );
});
