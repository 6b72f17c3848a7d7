import { execFileSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";
import { findChromium } from "./chromium.mjs";

// What the desktop shell can run on. This is read before anything is installed.

const ELECTRON = "node_modules/electron";

/** Where the shell keeps its files: where Electron puts those of an application of this name. */
export const userDataFolder = join(applicationData(), "Quillet");
/** Of the installed browser, when the shell runs on one. */
export const browserProfile = join(userDataFolder, "runtime", "browser");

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
    execFileSync(program, ["--version"], { stdio: "ignore" });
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
