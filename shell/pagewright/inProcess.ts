/*
 * Answers layout requests through a native addon that is loaded on first use. A request with a
 * `paragraphs` array builds a new engine from its document and then asks that for pages; any other
 * goes to the engine kept from before, so a full request has to come first.
 */
import { createRequire } from "node:module";
import { performance } from "node:perf_hooks";
import { isRecord } from "../stores/isRecord";
import { findPagewrightAddonPath } from "./engineFiles";

/** Takes and answers JSON texts. */
interface NativePageEngine {
  layout(request: string): string;
}

interface PagewrightAddon {
  NativePageEngine: new (document: string) => NativePageEngine;
}

let pagewrightAddon: PagewrightAddon | null = null;
/** Keeps the document of the last full request, so that the next ones send changes only. */
let pagewrightAddonEngine: NativePageEngine | null = null;

/** Lays out in the shell's own process, which does nothing else meanwhile. */
export async function runPagewrightAddon(request: unknown): Promise<unknown> {
  const { NativePageEngine } = loadPagewrightAddon();
  const fields = isRecord(request) ? request : {};

  if (!Array.isArray(fields.paragraphs)) {
    if (!pagewrightAddonEngine) {
      throw new Error("Pagewright native addon has no document yet; send paragraphs first");
    }
    return JSON.parse(pagewrightAddonEngine.layout(JSON.stringify(fields)));
  }

  const { paragraphs, pageBreakBefore, paragraphFormats, config, edit } = fields;
  const { firstPage, pageCount } = fields;
  const start = performance.now();
  // Assigned only when the constructor has returned: if it throws, the former engine and its
  // document stay in use.
  pagewrightAddonEngine = new NativePageEngine(
    JSON.stringify({ paragraphs, pageBreakBefore, paragraphFormats, config }),
  );
  const initialLayoutMs = performance.now() - start;
  const response = pagewrightAddonEngine.layout(
    JSON.stringify({
      firstPage: firstPage ?? 0,
      pageCount: pageCount ?? 0,
      pageBreakBefore,
      paragraphFormats,
      edit,
    }),
  );
  // The measured time comes last, so it replaces a field of that name in the engine's answer.
  return { ...JSON.parse(response), initialLayoutMs };
}

function loadPagewrightAddon(): PagewrightAddon {
  // Only a successful load is kept. After a failure the next request searches again.
  if (pagewrightAddon) return pagewrightAddon;
  const path = findPagewrightAddonPath();
  if (!path) throw new Error("Pagewright native addon not found.");
  pagewrightAddon = createRequire(path)(path) as PagewrightAddon;
  return pagewrightAddon;
}
