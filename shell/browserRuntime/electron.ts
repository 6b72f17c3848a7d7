// Stands in for the module "electron" where its runtime can't be had: the shell's main script runs
// in Node, and its window belongs to the installed browser. It offers what the shell uses.

export { app } from "./app";
export { BrowserWindow } from "./BrowserWindow";
export { dialog } from "./dialog";
export { Menu } from "./Menu";
export { ipcMain } from "./requestHandlers";
export { session } from "./session";
export { shell } from "./shell";

/** Without a window of its own, a program can't ask for the system's keychain. */
export const safeStorage = { isEncryptionAvailable: () => false };
