/*
 * Each case saves a document after one edit of its block list and compares the whole body text.
 * The edits reuse or spread records, which shows what a save still takes from the file for a
 * record that is not the one it read.
 */
import { expect, test } from "vitest";
import type { BlockContent } from "../../model/document";
import type { Paragraph, ParagraphContent, Run } from "../../model/paragraph";
import { updateRecord } from "../../model/updateRecord";
import { read, save } from "./savingFixture";

/** A paragraph of which the model knows neither the language nor the division. */
const written = (runProperties = "", id = ' w14:paraId="0000000A"') =>
  `<w:p${id}><w:pPr><w:divId w:val="7"/></w:pPr><w:bookmarkStart w:id="1" w:name="b"/>` +
  `<w:r><w:rPr>${runProperties}<w:lang w:val="fr"/></w:rPr><w:t>a</w:t></w:r><w:bookmarkEnd w:id="1"/></w:p>`;
const AS_READ = written();
/**
 * The run keeps its language, but the paragraph's id, division and bookmark belong to the first
 * one alone.
 */
const COPY = `<w:p><w:r><w:rPr><w:lang w:val="fr"/></w:rPr><w:t>a</w:t></w:r></w:p>`;
const cell = (content: string) => `<w:tbl><w:tr><w:tc>${content}</w:tc></w:tr></w:tbl>`;

const makeBold = (paragraph: Paragraph, copy: (item: Run) => Run): Paragraph => ({
  ...paragraph,
  content: paragraph.content.map(
    (item): ParagraphContent => (item.type === "run" ? copy(item) : item),
  ),
});

test.each<[string, string, (block: BlockContent) => readonly BlockContent[], string]>([
  [
    "a run copied with other formatting keeps what the model does not know",
    AS_READ,
    (block) => {
      // Narrows the type; an unexpected block would empty the body and so fail the comparison.
      if (block.type !== "paragraph") return [];
      const spread = makeBold(block, (run) => ({ ...run, formatting: { bold: true } }));
      const updated = makeBold(block, (run) => updateRecord(run, { formatting: { bold: true } }));
      // Both ways of editing must give equal records, so saving the spread one stands for both.
      expect(spread).toEqual(updated);
      return [spread];
    },
    written("<w:b/>"),
  ],
  [
    "a paragraph beside itself is a new one",
    AS_READ,
    (block) => [block, block, { ...block }],
    AS_READ + COPY + COPY,
  ],
  [
    "a table beside itself holds new paragraphs",
    cell(AS_READ),
    (block) => [block, block],
    cell(AS_READ) + cell(COPY).replace("<w:tr>", "<w:tblPr/><w:tblGrid/><w:tr>"),
  ],
])("%s", async (_what, body, edit, expected) => {
  const document = await read(body);
  const { document: old } = document.package;
  // An edit returns a list for each block, so one paragraph can become three.
  const content = old.content.flatMap(edit);
  const edited = { ...document, package: { ...document.package, document: { ...old, content } } };
  expect((await save(edited)).body).toBe(expected);
});
