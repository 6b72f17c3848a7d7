/*
 * Lists the paths where a browser may be on this platform and returns the first that can be run.
 * The order of the lists is therefore the order of preference.
 */
import { constants } from "node:fs";
import { access } from "node:fs/promises";
import { delimiter, join } from "node:path";

/** Browsers that print without a window, where their installers put them. */
const COMMANDS = [
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
  "microsoft-edge",
];
const MAC_APPS = ["Google Chrome", "Chromium", "Microsoft Edge", "Brave Browser"];
const WINDOWS_PROGRAMS = [
  ["Google", "Chrome", "Application", "chrome.exe"],
  ["Microsoft", "Edge", "Application", "msedge.exe"],
  ["Chromium", "Application", "chrome.exe"],
];

/** The program of a browser on this machine, or undefined. `CHROMIUM_PATH` names another. */
export async function findBrowser(): Promise<string | undefined> {
  // A path in `CHROMIUM_PATH` comes first, but if it can't be run the search simply goes on.
  for (const path of [process.env.CHROMIUM_PATH, ...placesOf(process.platform)]) {
    if (path && (await isProgram(path))) return path;
  }
  return undefined;
}

function placesOf(platform: NodeJS.Platform): string[] {
  const { env } = process;
  switch (platform) {
    case "darwin":
      return MAC_APPS.map((app) => `/Applications/${app}.app/Contents/MacOS/${app}`);
    case "win32":
      return [env.ProgramFiles, env["ProgramFiles(x86)"], env.LOCALAPPDATA].flatMap((folder) =>
        folder ? WINDOWS_PROGRAMS.map((path) => join(folder, ...path)) : [],
      );
    default:
      // The command counts before the folder: with `/usr/bin:/bin`, both places of `chromium` are
      // tried before any of `chromium-browser`.
      return COMMANDS.flatMap((command) =>
        (env.PATH ?? "").split(delimiter).map((folder) => join(folder, command)),
      );
  }
}

/**
 * A failed check becomes false instead of an exception. On Windows `X_OK` tells only that the file
 * exists.
 */
const isProgram = (path: string): Promise<boolean> =>
  access(path, constants.X_OK).then(
    () => true,
    () => false,
  );
