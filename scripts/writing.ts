import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { chromium } from "playwright";
import { build, preview } from "vite";
import { chromiumLaunch } from "../e2e/chromium";
import { Author } from "./Author";

/**
 * Plays an author at work in a real browser, at random: node scripts/run.mjs writing BOOK.docx … with
 * `--actions N` and `--seed N`. Ends at the first word that is not where it was put.
 */
const { books, actions, seed } = readArguments(process.argv.slice(2));
const outDir = process.env.OUT ?? mkdtempSync(join(tmpdir(), "writing-"));
process.env.NODE_ENV = "production";
if (!process.env.OUT) await build({ logLevel: "error", build: { outDir } });
const server = await preview({ preview: { host: "127.0.0.1", port: 0 }, build: { outDir } });
const browser = await chromium.launch(chromiumLaunch);
for (const book of books) {
  const author = await Author.open(browser, server.resolvedUrls?.local[0] ?? "", book, seed);
  const start = Date.now();
  try {
    await author.write(actions);
    console.log(
      `${basename(book)}: ${actions} actions in ${Math.round((Date.now() - start) / 1000)} s`,
    );
  } catch (error) {
    console.log(`${basename(book)}, seed ${seed}: ${error instanceof Error ? error.stack : error}`);
    console.log(author.lastActions());
    await author.shoot();
    process.exitCode = 1;
  }
  console.log(author.report());
  await author.close();
}
await browser.close();
await server.close();

function readArguments(words: string[]) {
  const read = (name: string, usual: number) => {
    const at = words.indexOf(name);
    return at < 0 ? usual : Number(words.splice(at, 2)[1]);
  };
  return { actions: read("--actions", 1000), seed: read("--seed", 1), books: words };
}
