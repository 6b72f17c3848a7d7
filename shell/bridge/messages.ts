import type { DesktopBridge, MenuCommand } from "../../src/services/desktopBridge";

/** What the page asks for, each operation on the channel of its own name. */
export type RequestName = Exclude<keyof DesktopBridge, `on${string}`>;

/** A request's answer. Electron would bury a failure's message in a text of its own. */
export type Answer = { value: unknown } | { error: string };

/** What the shell tells the page unasked, by channel. */
export interface Pushes {
  menuCommand: MenuCommand;
  openWithFile: string;
  quilldeskUrl: string;
  loggingChanged: boolean;
  languageChanged: string;
  spellCheckPausedChanged: boolean;
}

/** On this channel the page says for which menu commands it listens. */
export const HEARD_COMMANDS = "heardCommands";

/** Switches that the shell adds to the command line of the page's process. */
export const PARITY_SWITCH = "--quilldesk-parity-mode";
export const SERVICE_SWITCH = "--quilldesk-service-url=";
