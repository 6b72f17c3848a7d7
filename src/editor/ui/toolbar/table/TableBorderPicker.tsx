/*
 * Offers the border commands as a grid of four columns and sends the chosen one as a table action.
 */
import { IconGridDropdown } from "../../../../ui/toolbar/IconGridDropdown";
import { BORDER_COMMANDS, type TableAction } from "../../commands/tableCommands";

/**
 * The commands are put into the grid's shape once, when the module loads. The action itself serves
 * as the value, so onAction can take the selection as it comes.
 */
const CHOICES = BORDER_COMMANDS.map(({ action, icon, name }) => ({
  value: action,
  label: name,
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
