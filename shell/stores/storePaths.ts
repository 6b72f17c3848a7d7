import { join } from "node:path";

export let TOKEN_FILE = "";
/** Encrypts the token where the system can't. */
export let KEY_FILE = "";
export let SETTINGS_FILE = "";
export let USAGE_FILE = "";
/** Tells the port at which browsers first found the page. */
export let PAGE_PORT_FILE = "";
/** Holds one folder of backups for each document. */
export let BACKUPS_FOLDER = "";

/** Called once, when the shell starts: before it no store may be used. */
export function fixStorePaths(userDataFolder: string): void {
  TOKEN_FILE = join(userDataFolder, "auth.bin");
  KEY_FILE = join(userDataFolder, "runtime", "key");
  SETTINGS_FILE = join(userDataFolder, "appSettings.json");
  USAGE_FILE = join(userDataFolder, "usage.json");
  PAGE_PORT_FILE = join(userDataFolder, "pagePort.json");
  BACKUPS_FOLDER = join(userDataFolder, "backups");
}
