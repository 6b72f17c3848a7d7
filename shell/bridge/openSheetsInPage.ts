/**
 * Gives the page a frame in place of the empty window that it prints from. Nobody needs to see one, and
 * Electron still reads from a real one when the page closes it, and crashes.
 * Runs among the page's own scripts, where it has nothing from outside itself.
 */
export function openSheetsInPage(): void {
  const { open } = window;
  window.open = (url = "", ...options) => {
    if (url !== "") return open(url, ...options);
    const sheet = document.createElement("iframe");
    // Of no size, but there: what is not displayed is not printed either.
    sheet.style.cssText = "position: fixed; width: 0; height: 0; visibility: hidden";
    document.body.append(sheet);
    const { contentWindow } = sheet;
    if (contentWindow) contentWindow.close = () => sheet.remove();
    return contentWindow;
  };
}
