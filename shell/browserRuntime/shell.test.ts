import { expect, test } from "vitest";
import { commandToOpen } from "./shell";

const SEARCH = "https://example.com/?q=ink";
const LOGS = "C:\\Users\\Ann\\My logs";

test.each<[NodeJS.Platform, string, string]>([
  ["win32", SEARCH, "rundll32 url.dll,FileProtocolHandler"],
  ["win32", "mailto:ann@example.com?subject=Ink", "rundll32 url.dll,FileProtocolHandler"],
  ["win32", LOGS, "explorer.exe"],
  ["darwin", SEARCH, "open"],
  ["linux", SEARCH, "xdg-open"],
])("on %s, %s is opened by %s", (platform, target, opener) =>
  expect(commandToOpen(target, platform)).toEqual([...opener.split(" "), target]),
);
