/*
 * Opens the application's window hidden, fits it with the helpers that look after its page, and
 * loads the page last, so that their listeners are in place before anything can happen to it. Only
 * once the page is ready to show does the window become visible and count as the main one, and it
 * stops counting when it closes.
 */
import { join } from "node:path";
import { BrowserWindow } from "electron";
import { PARITY_SWITCH, SERVICE_SWITCH } from "../bridge/messages";
import { PAGE_ADDRESS } from "../pageAddress";
import { SHELL_FOLDER } from "../shellFolder";
import { buildMenu, offerCommands } from "./buildMenu";
import { helpHangingPage } from "./helpHangingPage";
import { keepToPage } from "./keepToPage";
import { setMainWindow } from "./mainWindow";
import { offerTextMenu } from "./offerTextMenu";
import { pushPendingRequests } from "./openRequests";
import { reviveCrashedPage } from "./reviveCrashedPage";
import { waitForWords } from "./waitForWords";

export interface PageOptions {
  parityMode: boolean;
  /** The manuscript service of this shell, or null when there is none. */
  serviceUrl: string | null;
}

export function createWindow({ parityMode, serviceUrl }: PageOptions): void {
  const window = new BrowserWindow({
    width: 1400,
    height: 900,
    minWidth: 900,
    minHeight: 600,
    title: "Quillet",
    icon: join(SHELL_FOLDER, "..", "dist", "icon.png"),
    show: false,
    webPreferences: {
      preload: join(SHELL_FOLDER, "bridge.cjs"),
      contextIsolation: true,
      sandbox: true,
      additionalArguments: [
        ...(parityMode ? [PARITY_SWITCH] : []),
        ...(serviceUrl ? [SERVICE_SWITCH + serviceUrl] : []),
      ],
    },
  });
  keepToPage(window);
  offerTextMenu(window);
  reviveCrashedPage(window);
  // The function that waitForWords returns is the reload offered for a hanging page, so even that
  // one holds back while words are on their way.
  helpHangingPage(window, waitForWords(window));
  window.once("ready-to-show", () => {
    window.show();
    // Until then, `npm start` tries another kind of window where this one fails.
    if (process.connected) process.send?.("window");
    // Has to come before the push, which sends through the main window and then forgets the
    // requests: the other way round they would be lost.
    setMainWindow(window);
    pushPendingRequests();
  });
  window.on("closed", () => {
    setMainWindow(null);
    offerCommands([]);
  });

  window.loadURL(PAGE_ADDRESS);
  buildMenu();
}
