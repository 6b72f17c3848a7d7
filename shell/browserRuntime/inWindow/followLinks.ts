import { ipcRenderer } from "./pageElectron";

/**
 * Asks the shell about links and new windows before the browser acts on them: it would leave an
 * empty window behind, or ask the author which program opens a mail address.
 */
export function followLinks(page: Window & typeof globalThis): void {
  page.addEventListener("click", (event) => {
    const link = event.target instanceof page.Element && event.target.closest("a");
    if (!link || event.defaultPrevented || !link.href || link.hasAttribute("download")) return;
    // Within the page, a link only scrolls.
    if (link.href.split("#")[0] === page.location.href.split("#")[0]) return;
    event.preventDefault();
    ipcRenderer.invoke(link.target ? "frame:open" : "frame:follow", link.href);
  });

  const { open } = page;
  page.open = (url = "") => {
    if (url === "") return open();
    ipcRenderer.invoke("frame:open", new URL(url, page.location.href).href);
    return null;
  };
}
