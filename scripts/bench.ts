/*
 * Builds the page, serves it and puts each book given on the command line through the same
 * measurements several times. `measure()` yields named figures one at a time; the main loop prints
 * and collects them by name, and after each book shows a table of medians that has grown by a
 * column. In the browser the times come from the `bench` object, which is put into the page before
 * it loads and read back with `readNotes()`.
 */
import { execSync } from "node:child_process";
import { readFileSync, statSync } from "node:fs";
import { basename } from "node:path";
import { chromium, type Page } from "playwright";
import { preview } from "vite";
import { openBook, openEditor, saveBook } from "../e2e/book";
import { chromiumLaunch } from "../e2e/chromium";
import { parseDocx } from "../src/model/read/parseDocx";
import { changeBook } from "./bench/changeBook";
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
execSync("node scripts/build.mjs", { stdio: "inherit" });
const server = await preview({ preview: { host: "127.0.0.1" } });
const browser = await chromium.launch(chromiumLaunch);
const columns: Record<string, Record<string, string>> = {};
// Folders among the arguments, as a shell pattern may give, are passed over; a path that does not
// exist throws.
for (const book of books.filter((path) => statSync(path).isFile())) {
  const figures: Record<string, number[]> = {};
  for (let run = 1; run <= RUNS; run++) {
    for await (const [name, value] of measure(book)) {
      console.log(`${basename(book)}, run ${run} of ${RUNS}: ${name} ${value.toFixed(1)}`);
      figures[name] = [...(figures[name] ?? []), value];
    }
  }
  columns[basename(book)] = Object.fromEntries(
    Object.entries(figures).map(([name, values]) => [name, quantile(values, 0.5).toFixed(1)]),
  );
  console.table(transpose(columns));
}
await browser.close();
await server.close();

/** Each figure as soon as it is known: the rest takes minutes in a long book. */
async function* measure(book: string): AsyncGenerator<[name: string, value: number]> {
  const start = performance.now();
  await parseDocx(readFileSync(book), { preloadFonts: false });
  // This figure is taken in Node, without browser or layout, so it can be set against the times in
  // the page.
  yield ["reading alone", performance.now() - start];
  const page = await browser.newPage();
  await page.addInitScript({ path: new URL("benchPage.js", import.meta.url).pathname });
  await openEditor(page, server.resolvedUrls?.local[0] ?? "");
  await page.waitForTimeout(CHOOSING_MS);
  await openBook(page, book);
  await page.locator(".layout-run-text").first().waitFor({ timeout: 60_000 });
  await waitUntilQuiet(page);
  const opened = await readNotes(page);
  yield ["pages", opened.pages];
  yield ["first page", opened.firstPageAt - opened.givenAt];
  yield ["whole book", opened.lastPageAt - opened.givenAt];
  for (const [place, share] of [
    ["start", 0.02],
    ["middle", 0.5],
    ["end", 0.98],
  ] as const) {
    const { keys, reports } = await typeAt(page, share);
    yield [`letter at the ${place}`, quantile(keys, 0.5)];
    yield [`letter at the ${place}, 95 %`, quantile(keys, 0.95)];
    // The longest report, not the median: a single long one is what the author feels.
    yield [`report at the ${place}`, Math.max(...reports)];
  }
  yield* Object.entries(await save(page));
  yield ["memory (MB)", await readMemory(page)];
  // These figures are dropped; the call is there for what it does to the page before
  // `changeBook()` begins.
  await typeAt(page, 0.5);
  for await (const [act, haltMs] of changeBook(page)) yield [`longest halt: ${act}`, haltMs];
  // Closes without the page's question about leaving, and before the program is measured, so that
  // the two do not run side by side.
  await page.close({ runBeforeUnload: false });
  for await (const [state, { keys }] of typeInProgram(book))
    yield [`letter ${state}`, quantile(keys, 0.5)];
}

async function save(page: Page): Promise<Record<string, number>> {
  // Halts from opening and typing would otherwise count as halts of the save.
  await page.evaluate("bench.longest = 0");
  await saveBook(page);
  const { saveBegunAt, savedAt, longest } = await readNotes(page);
  return { save: savedAt - saveBegunAt, "longest halt while saving": longest };
}

async function waitUntilQuiet(page: Page): Promise<void> {
  // If the last page came 400 ms ago, it waits the missing 1100 ms and looks again; a page that
  // arrives meanwhile makes the rest longer.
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
  // Of 3 values the median is at index 1; of 20 values 0.95 gives index 19, the largest. The upper
  // bound serves a share of 1, and an empty list gives NaN.
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))] ?? Number.NaN;
}

/** Books side by side, a row for each result. */
function transpose(columns: Record<string, Record<string, string>>) {
  // The rows follow the first book; a result that another book lacks stays undefined in its
  // column.
  const names = Object.keys(Object.values(columns)[0] ?? {});
  const row = (name: string) =>
    Object.fromEntries(Object.entries(columns).map(([book, results]) => [book, results[name]]));
  return Object.fromEntries(names.map((name) => [name, row(name)]));
}
