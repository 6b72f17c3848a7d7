/*
 * Builds the page into a temporary folder, serves it on a free local port and lets a simulated
 * author edit each given book in one browser. `write` chooses an action, has it carried out in the
 * page and in the author's draft, and often compares the two right away. A mismatch throws, which
 * leaves a picture of the page and the latest diary entries and fails the run, while the next book
 * is still played. Each book starts from the same seed, so its draws do not depend on the books
 * before it.
 */
import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { chromium } from "playwright";
import { build, preview } from "vite";
import { chromiumLaunch } from "../e2e/chromium";
import { installChromium } from "./prepare.mjs";
import { Author } from "./writing/Author";
import { actions } from "./writing/actions";
import { Desk } from "./writing/Desk";

/**
 * Plays an author at work in a real browser, at random: npm run writing -- BOOK.docx … with
 * `--actions N` and `--seed N`. Ends at the first word that is not where it was put.
 */
const ACTIONS_PER_SAVE = 60;
/**
 * An unchecked action is still carried in the draft, so a later check compares its outcome too.
 */
const CHECKED_SHARE = 0.7;
const ACTIONS_PER_REPORT = 250;
/** Longer than the editor takes for one undo step. */
const PAUSE_MS = 1000;

const { books, actionCount, seed } = readArguments(process.argv.slice(2));
await installChromium();
process.env.NODE_ENV = "production";
const outDir = mkdtempSync(join(tmpdir(), "writing-"));
await build({ logLevel: "error", build: { outDir } });
const server = await preview({ preview: { host: "127.0.0.1", port: 0 }, build: { outDir } });
const browser = await chromium.launch(chromiumLaunch);
for (const book of books) {
  console.log(`${basename(book)}, seed ${seed}`);
  const desk = await Desk.open(browser, server.resolvedUrls?.local[0] ?? "", book);
  try {
    await write(await Author.sitDown(desk, seed));
  } catch (error) {
    const picture = join(outDir, `${basename(book)}-${seed}.png`);
    await desk.takePicture(picture);
    console.log(desk.diary.slice(-80).join("\n"));
    console.log(error instanceof Error ? error.stack : error);
    console.log(`The page is in ${picture}`);
    process.exitCode = 1;
  }
  await desk.close();
}
await browser.close();
await server.close();

async function write(author: Author): Promise<void> {
  const { chance, desk, draft } = author;
  const names = Object.keys(actions) as (keyof typeof actions)[];
  let slowest = { time: 0, count: 0 };
  for (let count = 1; count <= actionCount; count++) {
    const name = count % ACTIONS_PER_SAVE === 0 ? "save" : chance.pick(names);
    const before = draft.text;
    desk.diary.push(`${count} ${name}`);
    await actions[name](author);
    // Looking at the text gives the editor time that a quick author does not.
    if (chance.share() < CHECKED_SHARE) await author.check();
    // Closes the undo step. Joined with that of the next action, it would leave no stop at the
    // text in between, which `undo` looks for.
    await desk.pause(PAUSE_MS);
    if (name !== "undo" && draft.text !== before) author.remember(before);

    const time = await desk.readSlowestPress();
    if (time > slowest.time) slowest = { time, count };
    // With 600 actions this reports after 250, 500 and 600; `slowest` covers the whole run up to
    // then.
    if (count % ACTIONS_PER_REPORT > 0 && count < actionCount) continue;
    const { bytes, nodes } = await desk.measureMemory();
    console.log(
      `  ${count} actions, ${draft.text.length} positions, ${(bytes / 1e6).toFixed(1)} MB,`,
      `${nodes} DOM nodes, slowest key press ${slowest.time.toFixed()} ms (action ${slowest.count})`,
    );
  }
}

function readArguments(words: string[]) {
  const read = (name: string, usual: number) => {
    const at = words.indexOf(name);
    // Cuts the option and its value out of `words`, so that only books remain: `a.docx --seed 7
    // b.docx` gives 7 and leaves both books.
    return at < 0 ? usual : Number(words.splice(at, 2)[1]);
  };
  return { actionCount: read("--actions", 1000), seed: read("--seed", 1), books: words };
}
