/*
 * Turns a command's look into a toolbar button: its name becomes the accessible label, tooltipOf
 * gives the title, and the remaining props go on to ToolbarButton.
 */
import type { ReactNode } from "react";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { ToolbarButton } from "../../../ui/toolbar/ToolbarButton";
import { type CommandLook, tooltipOf } from "../commands/commandLook";

interface CommandButtonProps {
  command: CommandLook;
  active?: boolean;
  disabled?: boolean;
  onClick: () => void;
  /** In place of the command's own icon. */
  children?: ReactNode;
}

export function CommandButton({ command, children, ...button }: CommandButtonProps) {
  const { name, icon } = command;
  // Null children fall back to the icon too; without an icon the button stays empty.
  return (
    <ToolbarButton title={tooltipOf(command)} ariaLabel={name} {...button}>
      {children ?? (icon && <MaterialSymbol name={icon} />)}
    </ToolbarButton>
  );
}
