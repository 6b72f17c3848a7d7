/*
 * Runs the service in a child process, kills it three times while eleven loops are writing, and
 * starts it again on the same folder to see what is left. Each text is a number, counted in `sent`
 * before its request and in `answered` after it. Whatever survives has to lie between the two.
 * Both counters outlive the rounds, so later rounds check earlier ones too.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { createInterface } from "node:readline";
import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { expect, onTestFinished, test } from "vitest";
import { sum } from "../src/model/sum";
import type { BookRecord } from "../src/services/records/bookRecord";
import {
  type Ask,
  askAs,
  draft,
  manuscript,
  ORIGIN,
  temporaryFolder,
  textIn,
} from "./serviceFixture";

test("a service that is killed in the midst of writing loses nothing that it has answered", async () => {
  const folder = await temporaryFolder();
  const books = Array.from({ length: 10 }, (_, index): WrittenBook => {
    return { title: `Book ${index}`, path: "", sent: 0, answered: 0 };
  });
  const uploads: Uploads = { sent: 0, answered: [] };

  for (let round = 0; round < 3; round++) {
    const { service, url } = await spawnService(folder);
    const ask = await askAs(url);
    const shelf: BookRecord[] = await (await ask("GET /api/books")).json();
    const uploaded = shelf.filter(({ title }) => title === UPLOADED);
    // A new shelf already has one book. The ten of this test are added by checkBook below, so they
    // count from the second round on.
    expect(shelf.length - uploaded.length).toBe(round === 0 ? 1 : 1 + books.length);
    // There may be more than the answered ones: an upload can be stored though its answer was lost
    // in the kill.
    expect(uploaded.map(({ id }) => id)).toEqual(expect.arrayContaining(uploads.answered));
    for (const { id } of uploaded) {
      expect(Number(await textIn(ask(`GET /api/books/${id}/docx`)))).toBeLessThanOrEqual(
        uploads.sent,
      );
    }
    await Promise.all(books.map((book) => checkBook(ask, book)));
    const writing = [
      uploadUntilKilled(ask, uploads),
      ...books.map((book) => writeUntilKilled(ask, book)),
    ];
    const countAnswers = () =>
      sum([uploads.answered.length, ...books.map((book) => book.answered)]);
    // No answer can come in between starting the loops and this line, so the kill waits for ten
    // new ones in all, not one from each book.
    const wanted = countAnswers() + books.length;
    // 700, 1000 and 1300 ms, so that the kills fall at different moments.
    await wait(700 + 300 * round);
    while (countAnswers() < wanted) await wait(10); // a busy machine answers late
    service.kill("SIGKILL");
    // The loops end when their requests fail. Until then the counters may still move, and the next
    // round relies on them.
    await Promise.all(writing);
  }
}, 180_000);

/** Its text is a number. */
interface WrittenBook {
  title: string;
  /** Empty until the service has the book. */
  path: string;
  sent: number;
  answered: number;
}

async function checkBook(ask: Ask, book: WrittenBook) {
  // In the first round the text is "0" and both counters are 0, so a fresh book passes the same
  // checks.
  if (!book.path) {
    const form = await manuscript("0", { title: book.title });
    book.path = `/api/books/${(await (await ask("POST /api/books", form)).json()).id}`;
  }
  const kept = Number(await textIn(ask(`GET ${book.path}/docx`)));
  // Killed while 7 was being saved, with 6 answered, the book may hold 6 or 7. A 5 would be a lost
  // answer. Text that is no number gives NaN and fails too.
  expect(kept).toBeGreaterThanOrEqual(book.answered);
  expect(kept).toBeLessThanOrEqual(book.sent);
  const { versions } = await (await ask(`GET ${book.path}/versions`)).json();
  for (const { id } of versions) {
    expect(await textIn(ask(`GET ${book.path}/versions/${id}/download`))).toMatch(/^\d+$/);
  }
}

/** Saves one number after the other as the draft, and publishes every third. */
async function writeUntilKilled(ask: Ask, book: WrittenBook) {
  try {
    for (;;) {
      const form = await draft(String(++book.sent));
      // Only this loop raises `sent`, so it still holds the number just saved. A refused save
      // leaves `answered` behind.
      if ((await ask(`PUT ${book.path}/draft`, form)).ok) book.answered = book.sent;
      if (book.sent % 3 === 0) await ask(`POST ${book.path}/publish`, {});
    }
  } catch {
    // The service is gone.
  }
}

const UPLOADED = "Uploaded";

interface Uploads {
  sent: number;
  /** The ids of the books. */
  answered: string[];
}

/** Uploads one book after the other. */
async function uploadUntilKilled(ask: Ask, uploads: Uploads) {
  try {
    for (;;) {
      const form = await manuscript(String(++uploads.sent), { title: UPLOADED });
      uploads.answered.push((await (await ask("POST /api/books", form)).json()).id);
    }
  } catch {
    // The service is gone.
  }
}

async function spawnService(folder: string): Promise<{ service: ChildProcess; url: string }> {
  const script = fileURLToPath(new URL("serve.mjs", import.meta.url));
  const service = spawn(process.execPath, [script, folder, "0", ORIGIN], {
    stdio: ["ignore", "pipe", "inherit"],
  });
  // Also ends the child when an expectation fails in the middle of a round.
  onTestFinished(() => void service.kill("SIGKILL"));
  // The first line that the script prints is taken as its address.
  const [url] = await once(createInterface(service.stdout), "line");
  return { service, url };
}
