import type { BrowserWindow } from "electron";
import type { Pushes } from "../bridge/messages";

/** The one window of the application, once it shows its page, or null. */
export let mainWindow: BrowserWindow | null = null;

export function setMainWindow(window: BrowserWindow | null): void {
  mainWindow = window;
}

/** Tells the page something; without a window nobody hears it. */
export function pushToPage<Name extends keyof Pushes>(name: Name, value: Pushes[Name]): void {
  mainWindow?.webContents.send(name, value);
}

export function bringWindowToFront(): void {
  if (mainWindow?.isMinimized()) mainWindow.restore();
  mainWindow?.focus();
}
