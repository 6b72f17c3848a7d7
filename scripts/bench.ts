import { execSync } from "node:child_process";
import { readFileSync, statSync } from "node:fs";
import { basename } from "node:path";
import { chromium, type Page } from "playwright";
import { preview } from "vite";
import { openBook, openEditor, saveBook } from "../e2e/book";
import { chromiumLaunch } from "../e2e/chromium";
import { parseDocx } from "../src/model/read/parseDocx";
import { readNotes, typeAt } from "./bench/typeAt";
import { typeInProgram } from "./bench/typeInProgram";
import { installChromium } from "./prepare.mjs";

/** Measures in a real browser what an author waits for, in milliseconds: medians of several runs. */
const RUNS = 3;
const QUIET_MS = 1500;
/** An author needs longer to find a book, and the program uses the time. */
const CHOOSING_MS = 1500;

const books = process.argv.slice(2);
if (books.length === 0) throw new Error("Say which books: npm run bench -- BOOK.docx …");
await installChromium();
// In a process of its own: in this one libraries would be built for developers.
execSync("node scripts/build.mjs", {
  env: { ...process.env, NODE_ENV: "production" },
  stdio: "inherit",
});
const server = await preview({ preview: { host: "127.0.0.1" } });
const browser = await chromium.launch(chromiumLaunch);
const columns: Record<string, Record<string, string>> = {};
for (const book of books.filter((path) => statSync(path).isFile())) {
  const runs: Record<string, number>[] = [];
  for (let run = 0; run < RUNS; run++) runs.push(await measure(book));
  const names = Object.keys(runs[0] ?? {});
  columns[basename(book)] = Object.fromEntries(
    names.map((name) => [
      name,
      quantile(
        runs.map((run) => run[name] ?? 0),
        0.5,
      ).toFixed(1),
    ]),
  );
}
console.table(transpose(columns));
await browser.close();
await server.close();

async function measure(book: string): Promise<Record<string, number>> {
  const start = performance.now();
  await parseDocx(readFileSync(book), { preloadFonts: false });
  const reading = performance.now() - start;
  const page = await browser.newPage();
  await page.addInitScript({ path: new URL("benchPage.js", import.meta.url).pathname });
  await openEditor(page, server.resolvedUrls?.local[0] ?? "");
  await page.waitForTimeout(CHOOSING_MS);
  await openBook(page, book);
  await page.locator(".layout-run-text").first().waitFor({ timeout: 60_000 });
  await waitUntilQuiet(page);
  const opened = await readNotes(page);
  const results: Record<string, number> = {
    pages: opened.pages,
    "reading alone": reading,
    "first page": opened.firstPageAt - opened.givenAt,
    "whole book": opened.lastPageAt - opened.givenAt,
  };
  for (const [place, share] of [
    ["start", 0.02],
    ["middle", 0.5],
    ["end", 0.98],
  ] as const) {
    const { keys, reports } = await typeAt(page, share);
    results[`letter at the ${place}`] = quantile(keys, 0.5);
    results[`letter at the ${place}, 95 %`] = quantile(keys, 0.95);
    results[`report at the ${place}`] = Math.max(...reports);
  }
  Object.assign(results, await save(page));
  results["memory (MB)"] = await readMemory(page);
  await page.close({ runBeforeUnload: false });
  const { plain, panels, full } = await typeInProgram(book);
  results["letter in the whole program"] = quantile(plain.keys, 0.5);
  results["letter with all panels open"] = quantile(panels.keys, 0.5);
  results["letter with everything on"] = quantile(full.keys, 0.5);
  return results;
}

async function save(page: Page): Promise<Record<string, number>> {
  await page.evaluate("bench.longest = 0");
  await saveBook(page);
  const { saveBegunAt, savedAt, longest } = await readNotes(page);
  return { save: savedAt - saveBegunAt, "longest halt while saving": longest };
}

async function waitUntilQuiet(page: Page): Promise<void> {
  for (let since = 0; since < QUIET_MS; ) {
    await page.waitForTimeout(QUIET_MS - since);
    since = await page.evaluate("performance.now() - bench.lastPageAt");
  }
}

async function readMemory(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send("HeapProfiler.collectGarbage");
  const { usedSize } = await session.send("Runtime.getHeapUsage");
  return usedSize / 1e6;
}

function quantile(values: number[], share: number): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))] ?? Number.NaN;
}

/** Books side by side, a row for each result. */
function transpose(columns: Record<string, Record<string, string>>) {
  const names = Object.keys(Object.values(columns)[0] ?? {});
  const row = (name: string) =>
    Object.fromEntries(Object.entries(columns).map(([book, results]) => [book, results[name]]));
  return Object.fromEntries(names.map((name) => [name, row(name)]));
}
