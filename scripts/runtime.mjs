import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";

// What the desktop shell can run on. This is read before anything is installed.

const ELECTRON = "node_modules/electron";

/** Where the shell keeps its files: where Electron puts those of an application of this name. */
export const userDataFolder = join(applicationData(), "Quillet");
/** Holds what only this user may reach: the address of the running shell, keys and profiles. */
export const privateFolder = join(userDataFolder, "runtime");
/** Of the installed browser, when the shell runs on one. */
export const browserProfile = join(privateFolder, "browser");
/** Is there as soon as Electron has opened a window for the shell. */
const electronMark = join(privateFolder, "electron");

export function hasDisplay() {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  return process.platform !== "linux" || Boolean(DISPLAY || WAYLAND_DISPLAY);
}

/** Electron's program, when it is here. Whether it opens a window shows when it starts. */
export function findElectron() {
  const nameFile = join(ELECTRON, "path.txt");
  const program = existsSync(nameFile) && join(ELECTRON, "dist", readFileSync(nameFile, "utf8"));
  return program && existsSync(program) ? program : undefined;
}

/** Whose windows the author has worked in: "electron", "browser", or undefined before the first one. */
export function usedWindow() {
  if (existsSync(electronMark)) return "electron";
  return existsSync(browserProfile) ? "browser" : undefined;
}

export function noteElectronWindow() {
  writeFileSync(electronMark, "");
}

function applicationData() {
  const { APPDATA, XDG_CONFIG_HOME } = process.env;
  if (process.platform === "win32" && APPDATA) return APPDATA;
  if (process.platform === "darwin") return join(homedir(), "Library", "Application Support");
  return XDG_CONFIG_HOME || join(homedir(), ".config");
}
