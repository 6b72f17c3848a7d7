import { randomUUID } from "node:crypto";
import { existsSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { serve } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";
import { findChromium } from "../../scripts/chromium.mjs";
import { Refusal } from "../Refusal";
import { printPages } from "./printPages";

/** Answers the PDF of the page at an address. */
export type PrintAddress = (address: string) => Promise<Buffer<ArrayBuffer>>;

/**
 * The book's own painted pages as a PDF. The browser that prints them gets the page and the
 * manuscript from a server that lives as long as the printing, at an address that nobody else knows.
 */
export async function printBook(
  docx: Uint8Array<ArrayBuffer>,
  printWithoutBrowser?: PrintAddress,
): Promise<Buffer<ArrayBuffer>> {
  const program = findChromium();
  const print: PrintAddress | undefined = program
    ? (address) => printPages(program, address)
    : printWithoutBrowser;
  if (!print) {
    throw new Refusal(503, "A PDF needs Chrome, Edge or Chromium on this machine.");
  }
  const pageFolder = findPage(dirname(fileURLToPath(import.meta.url)));
  if (!pageFolder) throw new Refusal(503, "A PDF needs the built page.");
  const key = randomUUID();
  const files = new Hono()
    .get(`/${key}/manuscript.docx`, (context) => context.body(docx))
    // The web fonts' stylesheet has no ending that would tell what it is.
    .use(`/${key}/css2`, async (context, next) => {
      await next();
      context.header("Content-Type", "text/css");
    })
    .use(
      `/${key}/*`,
      serveStatic({ root: pageFolder, rewriteRequestPath: (path) => path.slice(key.length + 1) }),
    );
  const { port, stop } = await listen(files);
  try {
    return await print(`http://127.0.0.1:${port}/${key}/index.html?print=manuscript.docx`);
  } finally {
    stop();
  }
}

/** The built page lies in "dist" beside the sources, and beside the program that is built of them. */
function findPage(folder: string): string | undefined {
  const page = join(folder, "dist");
  if (existsSync(join(page, "index.html"))) return page;
  const above = dirname(folder);
  return above === folder ? undefined : findPage(above);
}

const listen = ({ fetch }: Hono) =>
  new Promise<{ port: number; stop: () => void }>((resolve, reject) => {
    const server = serve({ fetch, port: 0, hostname: "127.0.0.1" }, ({ port }) =>
      resolve({ port, stop: () => server.close() }),
    );
    server.once("error", reject);
  });
