import { IconGridDropdown } from "../../../../ui/toolbar/IconGridDropdown";
import type { BorderAction, TableAction } from "./tableAction";

const BORDER_PRESETS: readonly { action: BorderAction; icon: string; label: string }[] = [
  { action: "borderAll", icon: "border_all", label: "All borders" },
  { action: "borderOutside", icon: "border_outer", label: "Outside borders" },
  { action: "borderInside", icon: "border_inner", label: "Inside borders" },
  { action: "borderTop", icon: "border_top", label: "Top border" },
  { action: "borderBottom", icon: "border_bottom", label: "Bottom border" },
  { action: "borderLeft", icon: "border_left", label: "Left border" },
  { action: "borderRight", icon: "border_right", label: "Right border" },
  { action: "borderNone", icon: "border_clear", label: "No borders" },
];

const CHOICES = BORDER_PRESETS.map(({ action, icon, label }) => ({
  value: action,
  label,
  iconName: icon,
}));

interface TableBorderPickerProps {
  onAction: (action: TableAction) => void;
  disabled?: boolean;
}

export const TableBorderPicker = ({ onAction, disabled }: TableBorderPickerProps) => (
  <IconGridDropdown
    options={CHOICES}
    columns={4}
    triggerIcon="border_all"
    ariaLabel="Border style"
    tooltipContent="Borders"
    testId="toolbar-table-borders"
    disabled={disabled}
    onSelect={onAction}
  />
);
