/*
 * Opens a page in the browser's first window over the debugging protocol and answers its requests
 * from this process, without a web server. The order of the steps matters: requests are
 * intercepted and the preload script is registered before the navigation, so that the first load
 * already meets both.
 */
import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import type { BrowserConnection, Session } from "../../service/browser/BrowserConnection";
import { PAGE_ORIGIN, PAGE_PERMISSIONS } from "../pageAddress";
import { takeForPage } from "./bytesForPage";
import { servePage } from "./session";
import { WindowLink } from "./WindowLink";

const RUNTIME_FOLDER = dirname(fileURLToPath(import.meta.url));

interface PageToOpen {
  address: string;
  title: string;
  /** Runs before the page's own scripts, with `args` as its command line. */
  preload: { file: string; args: string[] };
  allowsNavigation(url: string): boolean;
}

export interface OpenedPage {
  session: Session;
  link: WindowLink;
  targetId: string;
}

/** Shows a page in the browser's window, inside the frame that draws menu and dialogs. */
export async function openFramedPage(
  connection: BrowserConnection,
  page: PageToOpen,
): Promise<OpenedPage> {
  const { browser } = connection;
  // Listens before interception is switched on, because a paused request hangs until somebody
  // continues, fails or fulfils it.
  browser.on("Fetch.requestPaused", async ({ requestId, request }) => {
    const url = new URL(request.url);
    if (url.origin !== PAGE_ORIGIN) {
      if (page.allowsNavigation(request.url)) browser.send("Fetch.continueRequest", { requestId });
      else browser.send("Fetch.failRequest", { requestId, errorReason: "Aborted" });
      return;
    }
    const response = await answer(page, url);
    browser.send("Fetch.fulfillRequest", {
      requestId,
      responseCode: response.status,
      responseHeaders: [...response.headers].map(([name, value]) => ({ name, value })),
      body: Buffer.from(await response.arrayBuffer()).toString("base64"),
    });
  });
  // From the page's origin everything is paused, from elsewhere only documents. An image from
  // another origin therefore loads without passing through here.
  await browser.send("Fetch.enable", {
    patterns: [{ urlPattern: `${PAGE_ORIGIN}/*` }, { urlPattern: "*", resourceType: "Document" }],
  });
  // A browser that doesn't know a name doesn't ask the author either.
  for (const name of PAGE_PERMISSIONS)
    browser.send("Browser.setPermission", {
      permission: { name },
      setting: "granted",
      origin: PAGE_ORIGIN,
    });

  const targetId = await findPage(browser);
  // With `flatten`, the messages of this page share the one connection and are told apart by the
  // session id.
  const { sessionId } = await browser.send("Target.attachToTarget", { targetId, flatten: true });
  const session = connection.openSession(sessionId);
  const link = new WindowLink(session);
  await session.send("Page.enable");
  await session.send("Page.addScriptToEvaluateOnNewDocument", { source: preloadScript(page) });
  await session.send("Page.navigate", { url: `${PAGE_ORIGIN}/` });
  return { session, link, targetId };
}

/**
 * The frame itself lies at "/". Any other path is first looked up among the bytes held for the
 * page, and only then served as one of its files.
 */
async function answer(page: PageToOpen, url: URL): Promise<Response> {
  if (url.pathname === "/") return frame(page);
  const bytes = takeForPage(url.pathname);
  return bytes ? new Response(Buffer.from(bytes)) : servePage(new Request(url));
}

/** The first that the browser opens. */
export function findPage(browser: Session): Promise<string> {
  // The listener has to come first, since switching discovery on also reports the targets that
  // exist already. Pages that open later change nothing: a promise resolves only once.
  return new Promise((resolve) => {
    browser.on("Target.targetCreated", ({ targetInfo }) => {
      if (targetInfo.type === "page") resolve(targetInfo.targetId);
    });
    browser.send("Target.setDiscoverTargets", { discover: true });
  });
}

/**
 * The script stands inside the document, which needs no second request for it. It reads the
 * address for its iframe from `data-page`.
 */
function frame({ title, address }: PageToOpen): Response {
  const script = readFileSync(join(RUNTIME_FOLDER, "frame.cjs"), "utf8");
  const html = `<!doctype html><meta charset="utf-8"><title>${title}</title>
<link rel="icon" href="icon.svg"><body data-page="${address}"><script>${script}</script>`;
  return new Response(html, { headers: { "Content-Type": "text/html; charset=utf-8" } });
}

/** The page gets its bridge from the same script as in Electron, which finds its "electron" here. */
function preloadScript({ address, preload }: PageToOpen): string {
  // The browser runs this in every new document, the surrounding frame included, so the check of
  // the address limits the bridge to the page. Both files are wrapped in functions that hand them
  // `exports`, `require` and `process`, which a browser doesn't have. The line break after each
  // keeps a comment on its last line from swallowing the closing brace.
  const electron = readFileSync(join(RUNTIME_FOLDER, "pageElectron.cjs"), "utf8");
  const bridge = readFileSync(preload.file, "utf8");
  return `if (location.href.startsWith(${JSON.stringify(address)})) {
  const electron = {};
  ((exports) => { ${electron}\n })(electron);
  ((require, process) => { ${bridge}\n })(() => electron, { argv: ${JSON.stringify(preload.args)} });
}`;
}
