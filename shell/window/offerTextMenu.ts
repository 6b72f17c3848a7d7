import { type BrowserWindow, Menu } from "electron";

/** In a text field of the page, as everywhere on a desktop. The painted pages have a menu of their own. */
export function offerTextMenu(window: BrowserWindow): void {
  window.webContents.on("context-menu", (_event, { isEditable }) => {
    if (!isEditable) return;
    const roles = ["cut", "copy", "paste", "selectAll"] as const;
    Menu.buildFromTemplate(roles.map((role) => ({ role }))).popup({ window });
  });
}
