import { readFile } from "node:fs/promises";
import { extname, join, normalize } from "node:path";

const TYPES = new Map([
  [".html", "text/html; charset=utf-8"],
  [".js", "text/javascript; charset=utf-8"],
  [".css", "text/css; charset=utf-8"],
  [".json", "application/json"],
  [".svg", "image/svg+xml"],
  [".png", "image/png"],
  [".woff2", "font/woff2"],
  [".woff", "font/woff"],
  [".wasm", "application/wasm"],
]);

export interface ServedFile {
  status: number;
  /** Undefined lets the browser find out. */
  type: string | undefined;
  body: Buffer<ArrayBuffer>;
}

/** `framedBy` names who may show the page in a frame, as its policy does. */
export const headersOf = (type: string | undefined, framedBy: "'self'" | "'none'") => ({
  ...(type && { "Content-Type": type }),
  "Content-Security-Policy": `frame-ancestors ${framedBy}`,
});

/** Answers a page's requests for its files. */
export type FileSource = (path: string) => Promise<ServedFile>;

export function serveFolder(folder: string): FileSource {
  return async (path) => {
    try {
      // Normalized below the root, no path leads out of the folder.
      const file = join(folder, normalize(join("/", decodeURIComponent(path.split("?", 1)[0]!))));
      return { status: 200, type: TYPES.get(extname(file)), body: await readFile(file) };
    } catch {
      return { status: 404, type: undefined, body: Buffer.alloc(0) };
    }
  };
}

/** The page as a development server gives it. */
export function serveFrom(address: string): FileSource {
  const { origin } = new URL(address);
  return async (path) => {
    const response = await fetch(origin + path);
    return {
      status: response.status,
      type: response.headers.get("content-type") ?? undefined,
      body: Buffer.from(await response.arrayBuffer()),
    };
  };
}
