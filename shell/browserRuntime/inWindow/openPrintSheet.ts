import { makeElement } from "./makeElement";

/** A window for the pages to print that nobody sees: the browser would put tabs and an address around it. */
export function openPrintSheet(): Window | null {
  const sheet = makeElement("iframe", { class: "print-sheet" });
  document.body.append(sheet);
  const { contentWindow } = sheet;
  if (contentWindow) contentWindow.close = () => sheet.remove();
  return contentWindow;
}
