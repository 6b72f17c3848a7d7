import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import type { BrowserConnection, Session } from "../../service/browser/BrowserConnection";
import { type FileSource, headersOf, type ServedFile } from "../pageFiles";
import { takeForPage } from "./bytesForPage";
import { WindowLink } from "./WindowLink";

/** An address that exists nowhere: the runtime answers for it. */
export const ORIGIN = "https://quillet.invalid";

const RUNTIME_FOLDER = dirname(fileURLToPath(import.meta.url));

/**
 * What the browser would ask the author about: to reach the manuscript service on this machine, and
 * to paste. A browser that doesn't know a name doesn't ask either.
 */
const PERMISSIONS = ["loopback-network", "local-network-access", "clipboard-read"];

interface PageToOpen {
  source: FileSource;
  /** The page among the files of `source`. */
  name: string;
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
  browser.on("Fetch.requestPaused", async ({ requestId, request }) => {
    const url = new URL(request.url);
    if (url.origin !== ORIGIN) {
      if (page.allowsNavigation(request.url)) browser.send("Fetch.continueRequest", { requestId });
      else browser.send("Fetch.failRequest", { requestId, errorReason: "Aborted" });
      return;
    }
    const { status, type, body } = await findFile(page, url);
    browser.send("Fetch.fulfillRequest", {
      requestId,
      responseCode: status,
      responseHeaders: Object.entries(headersOf(type, "'self'")).map(([name, value]) => ({
        name,
        value,
      })),
      body: body.toString("base64"),
    });
  });
  await browser.send("Fetch.enable", {
    patterns: [{ urlPattern: `${ORIGIN}/*` }, { urlPattern: "*", resourceType: "Document" }],
  });
  for (const name of PERMISSIONS)
    browser.send("Browser.setPermission", {
      permission: { name },
      setting: "granted",
      origin: ORIGIN,
    });

  const targetId = await findPage(browser);
  const { sessionId } = await browser.send("Target.attachToTarget", { targetId, flatten: true });
  const session = connection.openSession(sessionId);
  const link = new WindowLink(session);
  await session.send("Page.enable");
  await session.send("Page.addScriptToEvaluateOnNewDocument", { source: preloadScript(page) });
  await session.send("Page.navigate", { url: `${ORIGIN}/` });
  return { session, link, targetId };
}

async function findFile(page: PageToOpen, { pathname, search }: URL): Promise<ServedFile> {
  if (pathname === "/") return frame(page);
  const bytes = takeForPage(pathname);
  return bytes
    ? { status: 200, type: undefined, body: Buffer.from(bytes) }
    : page.source(pathname + search);
}

function findPage(browser: Session): Promise<string> {
  return new Promise((resolve) => {
    browser.on("Target.targetCreated", ({ targetInfo }) => {
      if (targetInfo.type === "page") resolve(targetInfo.targetId);
    });
    browser.send("Target.setDiscoverTargets", { discover: true });
  });
}

function frame({ title, name }: PageToOpen): ServedFile {
  const script = readFileSync(join(RUNTIME_FOLDER, "frame.cjs"), "utf8");
  const html = `<!doctype html><meta charset="utf-8"><title>${title}</title>
<link rel="icon" href="icon.svg"><body data-page="${name}"><script>${script}</script>`;
  return { status: 200, type: "text/html; charset=utf-8", body: Buffer.from(html) };
}

/** The page gets its bridge from the same script as in Electron, which finds its "electron" here. */
function preloadScript({ name, preload }: PageToOpen): string {
  const electron = readFileSync(join(RUNTIME_FOLDER, "pageElectron.cjs"), "utf8");
  const bridge = readFileSync(preload.file, "utf8");
  return `if (location.href.startsWith(${JSON.stringify(`${ORIGIN}/${name}`)})) {
  const electron = {};
  ((exports) => { ${electron}\n })(electron);
  ((require, process) => { ${bridge}\n })(() => electron, { argv: ${JSON.stringify(preload.args)} });
}`;
}
