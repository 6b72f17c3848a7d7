import { type BrowserWindow, shell } from "electron";

const OPENED_OUTSIDE = new Set(["http:", "https:", "mailto:", "tel:", "ftp:"]);

/**
 * The window never shows anything but its page, since whatever it shows gets the bridge: the
 * author's files and session. Links of a document open in the system's browser.
 */
export function keepToPage(window: BrowserWindow): void {
  window.webContents.on("will-navigate", (event) => {
    event.preventDefault();
    openOutside(event.url);
  });
  window.webContents.setWindowOpenHandler(({ url }) => {
    openOutside(url);
    return { action: "deny" };
  });
}

function openOutside(address: string): void {
  if (!OPENED_OUTSIDE.has(new URL(address).protocol)) return;
  shell
    .openExternal(address)
    .catch((error) => console.error("The system can’t open a link:", address, error));
}
