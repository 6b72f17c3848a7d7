import "./ListButtons.css";
import { cn } from "../../../ui/cn";
import { IconButton } from "../../../ui/IconButton";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { keepFocus } from "../../../ui/keepFocus";
import type { FormatCommand } from "../commands/formatCommands";

interface ListButtonProps {
  command: FormatCommand;
  active?: boolean;
  disabled?: boolean;
  onClick?: () => void;
}

/** Unlike other buttons of the bar, it lies on light ink while it is on: it shows a state, no mode. */
export const ListButton = (props: ListButtonProps) => {
  const { command, active, disabled = false, onClick } = props;
  return (
    <IconButton
      label={command.name}
      size="icon"
      className={cn(
        "docx-list-button",
        active && "docx-list-button-active",
        disabled && "docx-list-button-disabled",
      )}
      aria-pressed={active}
      disabled={disabled}
      onMouseDown={keepFocus}
      onClick={onClick}
    >
      <MaterialSymbol name={command.icon} />
    </IconButton>
  );
};
