import type { IncomingMessage, RequestListener } from "node:http";
import { join } from "node:path";
import { headersOf, serveFolder } from "./pageFiles";
import { passOn } from "./passOn";
import { SHELL_FOLDER } from "./shellFolder";
import { readJsonFile } from "./stores/readJsonFile";
import { replaceFile } from "./stores/replaceFile";
import { PAGE_PORT_FILE } from "./stores/storePaths";
import { takePort } from "./takePort";

/** Up to 4189: browsers open no page at the next one. */
const PORTS = Array.from({ length: 17 }, (_, index) => 4173 + index);

/** Serves the page to browsers on this machine, with the service below it. Answers its address. */
export async function servePage(serviceUrl: string | null): Promise<string> {
  const readFile = serveFolder(join(SHELL_FOLDER, "..", "dist"));
  const answerPage: RequestListener = async (asked, answer) => {
    const { url = "/" } = asked;
    if (!isFromHere(asked)) answer.writeHead(403).end();
    else if (serviceUrl && url.startsWith("/api/")) passOn(asked, answer, serviceUrl);
    else {
      const { status, type, body } = await readFile(url.replace(/^\/(?=\?|$)/, "/index.html"));
      answer.writeHead(status, headersOf(type, "'none'"));
      const isPage = type?.startsWith("text/html");
      answer.end(isPage && serviceUrl ? nameService(body.toString()) : body);
    }
  };
  // A browser keeps by the address what the author set, and words that the service still lacks. So the
  // first one stays the page's own, also when another program has it for a while.
  const own = PORTS.filter((port) => port === readJsonFile(PAGE_PORT_FILE).port);
  for (const port of [...own, ...PORTS]) {
    if ((await takePort(port, answerPage)).length === 0) continue;
    if (own.length === 0) replaceFile(PAGE_PORT_FILE, JSON.stringify({ port }));
    return `http://localhost:${port}/`;
  }
  throw new Error(`The ports ${PORTS[0]} to ${PORTS.at(-1)} are all in use.`);
}

/**
 * The page finds the service below its own address. The script comes before the page's own policy, which
 * lets none run that stands in the page itself.
 */
function nameService(page: string): string {
  const script = "<script>window.QUILLDESK_SERVICE_URL = location.origin</script>";
  return page.replace("<head>", `<head>${script}`);
}

/** Other sites that the author's browser shows may reach this server too: they get nothing. */
function isFromHere({ headers: { host = "", origin } }: IncomingMessage): boolean {
  return /^(localhost|127\.0\.0\.1):\d+$/.test(host) && (!origin || origin === `http://${host}`);
}
