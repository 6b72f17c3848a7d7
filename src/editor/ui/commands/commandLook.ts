import { describeShortcut } from "../../../ui/shortcuts";

/** How a command is called, drawn and reached, wherever it is offered. */
export type CommandLook = Readonly<{
  name: string;
  icon?: string;
  /** See `isShortcut`. */
  keys?: string;
}>;

/** "Bold (Ctrl+B)" */
export const tooltipOf = ({ name, keys }: CommandLook): string =>
  keys ? `${name} (${describeShortcut(keys)})` : name;
