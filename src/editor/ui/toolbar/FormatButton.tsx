/*
 * Binds one formatting command to a CommandButton, whose click reports the command's action.
 */
import { memo } from "react";
import type { FormatAction, FormatCommand } from "../commands/formatCommands";
import { CommandButton } from "./CommandButton";

interface FormatButtonProps {
  command: FormatCommand & { action: FormatAction };
  active: boolean | undefined;
  disabled: boolean;
  onFormat: (action: FormatAction) => void;
}

/**
 * The action is passed to onFormat here, so a parent can give all its buttons the same function
 * and memo can skip unchanged ones.
 */
export const FormatButton = memo(function FormatButton(props: FormatButtonProps) {
  const { command, active, disabled, onFormat } = props;
  return (
    <CommandButton
      command={command}
      active={active}
      disabled={disabled}
      onClick={() => onFormat(command.action)}
    />
  );
});
