/*
 * Checks that records of a parsed document lead back to the exact XML they were read from. Each
 * test builds a small body, passes it through `read`, and compares the slice of the main part that
 * `textOf` cuts out for a record with the string that went in. A null stands for a record without
 * a stretch of its own.
 */
import { expect, test } from "vitest";
import type { BlockContent } from "./document";
import { makeDocx } from "./read/docxFixture";
import { unzipDocx } from "./read/docxPackage";
import { parseDocx } from "./read/parseDocx";
import { isMovedMarker, sourceOf, tieToSource } from "./source";

/**
 * A table comes before the blocks of its cells, at any depth, so the result follows document
 * order.
 */
const allBlocks = (blocks: readonly BlockContent[]): readonly BlockContent[] =>
  blocks.flatMap((block) =>
    block.type === "table"
      ? [
          block,
          ...block.rows.flatMap(({ cells }) => cells.flatMap((cell) => allBlocks(cell.content))),
        ]
      : block,
  );

/** Reads a body as the page gets it from the worker: copied, then tied to its source. */
async function read(body: string) {
  // Ties hang on object identity, so the clone has none until `tieToSource` runs on it.
  const document = structuredClone(await parseDocx(await makeDocx(body), { preloadFonts: false }));
  tieToSource(document);
  const { documentXml = "" } = await unzipDocx(document.originalBuffer ?? new ArrayBuffer(0));
  const textOf = (record: object) => {
    const stretch = document.source && sourceOf(record, document.source);
    return stretch && documentXml.slice(stretch.start, stretch.end);
  };
  return { document, textOf, blocks: allBlocks(document.package.document.content) };
}

const p = (content: string) => `<w:p>${content}</w:p>`;
const r = (text: string, properties = "") => `<w:r>${properties}<w:t>${text}</w:t></w:r>`;

test("every block knows its text, character for character", async () => {
  // Surrogate pairs, references, line ends inside tags and a commented-out end tag would each
  // shift offsets that were counted on decoded or normalised text.
  const odd = `<w:p w:a="&#x1F600;😀"\r\n>\r\n${r("&amp;𝒳\r")}<!-- </w:p> --></w:p\r\n>`;
  const table = `<w:tbl><w:tr><w:tc><w:tcPr/>${p(r("a"))}</w:tc><w:tc/></w:tr></w:tbl>`;
  const control = `<w:sdt><w:sdtPr/><w:sdtContent>${table}${odd}</w:sdtContent></w:sdt>`;
  const { blocks, textOf } = await read(`${odd}\r\n${control}<w:p/><w:sectPr/>`);
  // The second cell has no paragraph in the file: the one in the model was made for it.
  expect(blocks.map(textOf)).toEqual([odd, table, p(r("a")), null, odd, "<w:p/>"]);
});

test("a marker from between the blocks keeps its own place", async () => {
  const [start, end] = [`<w:bookmarkStart w:id="1"/>`, `<w:bookmarkEnd w:id="1"/>`];
  const { blocks, textOf } = await read(start + p(start + r("a") + end) + end);
  const [paragraph] = blocks;
  const items = paragraph?.type === "paragraph" ? paragraph.content : [];
  // Five items, one marker moved in at each end: index 0 and index 5 - 1 = 4 get stretches, the
  // inner three none.
  expect(items.map(textOf)).toEqual([start, null, null, null, end]);
  expect(items.map(isMovedMarker)).toEqual([true, false, false, false, true]);
});

test("the rows and cells of a table know their texts", async () => {
  const cell = `<w:tc><w:tcPr><w:noWrap/><w:hMerge/></w:tcPr>${p("")}</w:tc>`;
  const row = `<w:tr><w:trPr><w:gridBefore w:val="1"/><w:cantSplit/></w:trPr>${cell}</w:tr>`;
  // The content control around the row must be passed through without using up a record.
  const text = `<w:tbl><w:tblGrid><w:gridCol w:w="9"/></w:tblGrid><w:sdt><w:sdtContent>${row}</w:sdtContent></w:sdt></w:tbl>`;
  const { blocks, textOf } = await read(text);
  const [table] = blocks;
  if (table?.type !== "table") throw new Error("There is no table.");
  const [tableRow] = table.rows;
  expect([table, tableRow, tableRow?.cells[0]].map((part) => part && textOf(part))).toEqual([
    text,
    row,
    cell,
  ]);
});
