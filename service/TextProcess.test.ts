/*
 * Checks that a `TextProcess` still works after a task has run out of time, and that it passes on
 * the task's own failures.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, test } from "vitest";
import { docxOf, temporaryFolder } from "./serviceFixture";
import { TextProcess } from "./TextProcess";

test("a text that takes too long fails, and the next one is read", async () => {
  const path = join(await temporaryFolder(), "novel.docx");
  await writeFile(path, await docxOf("one two"));
  const texts = new TextProcess();
  const measure = (patienceMs: number) => texts.run("measureText", [path], { patienceMs });
  // One millisecond is over before the new process can answer. It is killed, so the next call has
  // to start another.
  await expect(measure(1)).rejects.toThrow("the file is too large; divide it into several");
  expect(await measure(60_000)).toMatchObject({ wordCount: 2 });
  await writeFile(path, "no DOCX");
  await expect(measure(60_000)).rejects.toThrow("the file is not a DOCX document");
  texts.end();
});
