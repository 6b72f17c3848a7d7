/*
 * Checks which command is chosen for each platform and kind of target, without starting a program.
 */
import { expect, test } from "vitest";
import { commandToOpen } from "./shell";

const SEARCH = "https://example.com/?q=ink";
const WINDOWS = "C:\\Windows";
const LINKS = `${WINDOWS}\\System32\\rundll32.exe url.dll,FileProtocolHandler`;
const LOGS = "C:\\Users\\Ann\\My logs";

// Splitting at spaces suits these openers only; the target may hold spaces, as LOGS does, and
// stays whole.
test.each<[NodeJS.Platform, string, string]>([
  ["win32", SEARCH, LINKS],
  ["win32", "mailto:ann@example.com?subject=Ink", LINKS],
  ["win32", LOGS, `${WINDOWS}\\explorer.exe`],
  ["darwin", SEARCH, "open"],
  ["linux", SEARCH, "xdg-open"],
])("on %s, %s is opened by %s", (platform, target, opener) =>
  expect(commandToOpen(target, platform)).toEqual([...opener.split(" "), target]),
);
