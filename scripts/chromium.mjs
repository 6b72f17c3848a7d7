import { accessSync, constants } from "node:fs";
import { delimiter, isAbsolute, join } from "node:path";

const NAMES = [
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
  "microsoft-edge",
];

const { PATH = "", LOCALAPPDATA = "", ProgramFiles = "" } = process.env;
const { "ProgramFiles(x86)": ProgramFilesX86 = "" } = process.env;
/** Where browsers lie on systems that don't put them on the `PATH`. */
const PLACES = {
  darwin: ["Google Chrome", "Chromium", "Microsoft Edge", "Brave Browser"].map(
    (name) => `/Applications/${name}.app/Contents/MacOS/${name}`,
  ),
  win32: [ProgramFiles, ProgramFilesX86, LOCALAPPDATA].flatMap((folder) => [
    join(folder, "Google", "Chrome", "Application", "chrome.exe"),
    join(folder, "Microsoft", "Edge", "Application", "msedge.exe"),
    join(folder, "Chromium", "Application", "chrome.exe"),
  ]),
};

/** The Chromium of this machine, or undefined. `CHROMIUM_PATH` names another. */
export function findChromium() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  const folders = PATH.split(delimiter);
  const named = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...named, ...(PLACES[process.platform] ?? [])].find(isExecutable);
}

function isExecutable(path) {
  // One below the working directory may be a stranger's: a `PATH` can have empty parts.
  if (!isAbsolute(path)) return false;
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
