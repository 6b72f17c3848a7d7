/*
 * Puts the window's document together and connects it to the runtime: menu items and zoom steps
 * come in, chosen items go out. Listeners on the frame's own window are set once. Those inside the
 * iframe are set on every load, because a newly loaded document starts without them.
 */
import type { DrawnItem } from "../windowMessages";
import dialogsCss from "./dialogs.css?inline";
import { showFileDialogs } from "./fileDialog";
import { followLinks } from "./followLinks";
import frameCss from "./frame.css?inline";
import { keepBrowserAway } from "./keepBrowserAway";
import { MenuBar } from "./MenuBar";
import menuBarCss from "./MenuBar.css?inline";
import { listenToKeys } from "./menuKeys";
import { showMessages } from "./messageBox";
import { PageFocus } from "./PageFocus";
import { ipcRenderer } from "./pageElectron";
import { wearColours, wearLastColours, wearTypeface } from "./wearPage";

// The window's own document: a menu bar above the page, and dialogs over it.

const ZOOM_STEP = 1.2;

const style = document.createElement("style");
style.textContent = frameCss + menuBarCss + dialogsCss;
document.head.append(style);
wearLastColours();

const page = document.createElement("iframe");
const pageFocus = new PageFocus(page);
const menuBar = new MenuBar({
  choose: (id) => ipcRenderer.invoke("frame:choose", id, false),
  giveFocusBack: () => pageFocus.giveBack(),
});
const chooseByKey = (id: number) => ipcRenderer.invoke("frame:choose", id, true);

ipcRenderer.on("frame:menu", (_event, items: DrawnItem[]) => menuBar.show(items));
// Also asked for once, since a menu pushed before the listener was there would have been dropped.
ipcRenderer.invoke("frame:menu").then((items) => menuBar.show(items as DrawnItem[]));

let zoom = 0;
// Steps add up as an exponent, and 0 goes back to the normal size: two pushes of 1 give 1.44, a
// single -1 about 0.83.
ipcRenderer.on("frame:zoom", (_event, direction: number) => {
  zoom = direction === 0 ? 0 : zoom + direction;
  page.style.zoom = String(ZOOM_STEP ** zoom);
});

showFileDialogs(() => pageFocus.giveBack());
showMessages(() => pageFocus.giveBack());
listenToKeys(window, menuBar, chooseByKey);
keepBrowserAway(window);

page.addEventListener("load", () => {
  const pageWindow = page.contentWindow as Window & typeof globalThis;
  pageWindow.addEventListener("pointerdown", () => menuBar.close());
  listenToKeys(pageWindow, menuBar, chooseByKey);
  followLinks(pageWindow);
  keepBrowserAway(pageWindow);
  wearColours(pageWindow.document);
  wearTypeface(pageWindow.document);
  pageFocus.watch();
  page.focus();
  ipcRenderer.invoke("frame:ready");
});
page.src = document.body.dataset.page ?? "";
// The iframe starts loading when it enters the document, so its load listener has to be set by
// now.
document.body.append(menuBar.element, page);
