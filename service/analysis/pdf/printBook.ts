import { randomUUID } from "node:crypto";
import { existsSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { serve } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";
import { Refusal } from "../../Refusal";
import { findBrowser } from "./findBrowser";
import { printPages } from "./printPages";

/** The page as it was built. */
const PAGE_FOLDER = fileURLToPath(new URL("../../../dist", import.meta.url));

/**
 * The book's own painted pages as a PDF. The browser that prints them gets the page and the
 * manuscript from a server that lives as long as the printing, at an address that nobody else knows.
 */
export async function printBook(docx: Uint8Array<ArrayBuffer>): Promise<Buffer<ArrayBuffer>> {
  const program = await findBrowser();
  if (!program) {
    throw new Refusal(503, "A PDF needs Chrome, Edge or Chromium on this machine.");
  }
  if (!existsSync(join(PAGE_FOLDER, "index.html"))) {
    throw new Refusal(503, "A PDF needs the built page.");
  }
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
      serveStatic({ root: PAGE_FOLDER, rewriteRequestPath: (path) => path.slice(key.length + 1) }),
    );
  const { port, stop } = await listen(files);
  try {
    return await printPages(
      program,
      `http://127.0.0.1:${port}/${key}/index.html?print=manuscript.docx`,
    );
  } finally {
    stop();
  }
}

const listen = ({ fetch }: Hono) =>
  new Promise<{ port: number; stop: () => void }>((resolve, reject) => {
    const server = serve({ fetch, port: 0, hostname: "127.0.0.1" }, ({ port }) =>
      resolve({ port, stop: () => server.close() }),
    );
    server.once("error", reject);
  });
