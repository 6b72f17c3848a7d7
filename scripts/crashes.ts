import { execFileSync } from "node:child_process";
import { mkdtempSync } from "node:fs";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { Author, MISHAPS, MOST_LOST_MS } from "./crashes/Author";
import { BrowserProgram, WindowProgram } from "./crashes/Program";
import { installChromium } from "./prepare.mjs";
import { Chance } from "./writing/Chance";

/**
 * Kills page, window, shell or service at random moments while authors type, and looks for every word
 * after each restart. Before some, the browser's data are cleared, the clock is set back, or the book's
 * folder is away for a while: npm run crashes -- --kills N --authors N --letters N --seed N
 */
const [SHORTEST_TYPING_MS, LONGEST_TYPING_MS] = [2000, 12_000];
const MISHAPS_PER_KILL = 0.3;

const { kills, authors, letters, seed } = readArguments(process.argv.slice(2));
await installChromium();
execFileSync(process.execPath, ["scripts/build.mjs"], { stdio: "inherit" });
let killsLeft = kills;
const losses: number[] = [];
await Promise.all(Array.from({ length: authors }, (_, index) => live(index)));
const longest = Math.max(...losses);
console.log(`${losses.length} kills, at most the last ${seconds(longest)} lost`);
process.exit();

/** The first author writes in a plain browser, the others in the program's window. */
async function live(index: number): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), "crashes-"));
  const program = index === 0 ? new BrowserProgram(home) : new WindowProgram(home);
  const chance = new Chance(seed + index);
  const author = new Author(program, chance);
  let part = "nothing";
  try {
    await author.begin(letters);
    await author.openBook(0);
    while (killsLeft-- > 0) {
      const mishap = chance.share() < MISHAPS_PER_KILL ? chance.pick(MISHAPS) : undefined;
      part = mishap ?? "nothing";
      if (mishap) await author.suffer(mishap);
      const writing = author.write().catch((error: unknown) => error);
      await wait(SHORTEST_TYPING_MS + chance.count(LONGEST_TYPING_MS - SHORTEST_TYPING_MS));
      const killed = chance.pick(program.parts);
      part = [mishap, `${killed} killed`].filter(Boolean).join(", ");
      const killedAt = await program.kill(killed);
      await writing;
      const lost = await author.openBook(killedAt);
      losses.push(lost);
      console.log(`Author ${index}, ${part}: ${author.length} letters, ${seconds(lost)} lost`);
      if (lost > MOST_LOST_MS) throw new Error(`More than ${seconds(MOST_LOST_MS)} are lost.`);
    }
  } catch (error) {
    console.log(`Author ${index}, ${part}:`, error);
    console.log(`All is kept in ${home}`);
    process.exitCode = 1;
    return;
  } finally {
    await program.end();
  }
  // What was killed may still be writing there.
  await rm(home, { recursive: true, force: true, maxRetries: 20 });
}

function seconds(ms: number): string {
  return `${(ms / 1000).toFixed(1)} s`;
}

function readArguments(words: string[]) {
  const read = (name: string, usual: number) => {
    const at = words.indexOf(name);
    return at < 0 ? usual : Number(words[at + 1]);
  };
  return {
    kills: read("--kills", 100),
    authors: read("--authors", 4),
    letters: read("--letters", 20_000),
    seed: read("--seed", 1),
  };
}
