import { execFileSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";
import { findChromium } from "./chromium.mjs";

// What the desktop shell can run on. This is read before anything is installed.

const ELECTRON = "node_modules/electron";

/** Where the shell keeps its files: where Electron puts those of an application of this name. */
export const userDataFolder = join(applicationData(), "Quillet");
/** Holds what only this user may reach: the address of the running shell, keys and profiles. */
export const privateFolder = join(userDataFolder, "runtime");
/** Of the installed browser, when the shell runs on one. */
export const browserProfile = join(privateFolder, "browser");

/** The shell's exit code when the installed browser opens no window for it. */
export const NO_WINDOW = 4;

export function hasDisplay() {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  return process.platform !== "linux" || Boolean(DISPLAY || WAYLAND_DISPLAY);
}

/**
 * Electron's program, when it is here and starts. A machine that began with its installed browser
 * stays with it: unsent words lie in that browser's profile.
 */
export function findElectron() {
  if (!hasDisplay() || (existsSync(browserProfile) && findChromium())) return undefined;
  try {
    const program = join(ELECTRON, "dist", readFileSync(join(ELECTRON, "path.txt"), "utf8"));
    // As plain Node it ends at once, but fails like the whole program where a library is missing.
    const env = { ...process.env, ELECTRON_RUN_AS_NODE: "1" };
    execFileSync(program, ["--eval", "0"], { stdio: "ignore", env });
    return program;
  } catch {
    return undefined;
  }
}

function applicationData() {
  const { APPDATA, XDG_CONFIG_HOME } = process.env;
  if (process.platform === "win32" && APPDATA) return APPDATA;
  if (process.platform === "darwin") return join(homedir(), "Library", "Application Support");
  return XDG_CONFIG_HOME || join(homedir(), ".config");
}
