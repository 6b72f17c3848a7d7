/*
 * Drives the bare editor through the object it puts on `window`, as a program from outside would.
 * `call` begins several calls in one go and gives back a value or an error message for each, so
 * one comparison covers successes and failures together. The files on disk then show what was
 * really written.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { DocxArchive } from "../src/docx/save/DocxArchive";
import { makeDocx } from "../src/model/read/docxFixture";
import { toArrayBuffer } from "../src/model/read/parseDocx";
import { makeHomeFolder, startApplication } from "./startApplication";

const paragraph = (text: string) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`;

test("a program from outside opens files in the bare editor, saves them, and hears what fails", async () => {
  const home = makeHomeFolder();
  const [first, second, saved] = ["first.docx", "second.docx", "saved.docx"].map((name) =>
    join(home, name),
  ) as [string, string, string];
  writeFileSync(first, await makeDocx(paragraph("One")));
  writeFileSync(second, await makeDocx(paragraph("One") + paragraph("Two")));
  const application = await startApplication(home, "--quilldesk-parity-mode");
  const { page } = application;
  // The driver is used below without a check, so the page has to report that it is ready first.
  await page.waitForFunction(() => window.__QUILLDESK_PARITY_READY__);

  /** What the calls answer or fail with, all begun at once. */
  const call = (...calls: ["open" | "save", string?][]) =>
    page.evaluate(async (calls) => {
      const driver = window.__quilldesk_parity!;
      // `allSettled` keeps the order of the calls, and one that fails does not hide the answers of
      // the others.
      const answers = await Promise.allSettled(
        calls.map(([name, path = ""]) => (name === "open" ? driver.open(path) : driver.save(path))),
      );
      return answers.map((one) => (one.status === "fulfilled" ? one.value : one.reason.message));
    }, calls);

  const missing = join(home, "missing.docx");
  // No book is open yet, so there is nothing to save, and opening the missing file does not change
  // that.
  expect(await call(["save"], ["open", missing])).toEqual([
    "editor not mounted",
    `readFilePath returned null for ${missing}`,
  ]);
  const bytes = readFileSync(second).length;
  // The second call begins before the first has finished and overtakes it. Its `contentCount` of 2
  // stands for the paragraphs "One" and "Two".
  expect(await call(["open", first], ["open", second])).toEqual([
    "open() superseded by another open() call",
    { ok: true, name: "second.docx", bytes, contentCount: 2 },
  ]);

  const nowhere = join(home, "no folder", "saved.docx");
  // Unlike two opens, two saves do not displace each other: the first succeeds although the second
  // has no folder to write to.
  const [written, failure] = await call(["save", saved], ["save", nowhere]);
  const docx = readFileSync(saved);
  expect(written).toEqual({
    ok: true,
    bytes: docx.length,
    path: saved,
    totalPages: 1,
    hasAgent: true,
  });
  expect(failure).toMatch(/^paritySaveAs failed: .*ENOENT/);
  const archive = await DocxArchive.open(await toArrayBuffer(docx));
  // Both paragraphs must come back next to each other, with the markup they were made with.
  expect(await archive.read("word/document.xml")).toContain(paragraph("One") + paragraph("Two"));
  await application.close();
});
