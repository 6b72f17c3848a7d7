import { expect, test } from "vitest";
import { docxOf } from "./serviceFixture";
import { TextProcess } from "./TextProcess";

test("a text that takes too long fails, and the next one is read", async () => {
  const docx = await docxOf("one two");
  const texts = new TextProcess();
  const measure = (patienceMs: number) => texts.run("measureText", [docx], { patienceMs });
  await expect(measure(1)).rejects.toThrow("the file is too large; divide it into several");
  expect(await measure(60_000)).toMatchObject({ wordCount: 2 });
  await expect(texts.run("measureText", [docx.slice(9)], { patienceMs: 60_000 })).rejects.toThrow(
    "the file is not a DOCX document",
  );
  texts.end();
});
