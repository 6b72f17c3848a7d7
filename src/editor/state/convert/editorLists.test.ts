/*
 * Checks how items of lists made in the editor are saved into a document's numbering. The tests
 * build or edit a ProseMirror doc, pass it to `fromProseDoc` with the document it is based on, and
 * look at the numbers and indents in the result. New lists get numbers after those in the file,
 * and a new item repeats an indent only where it differs from its list's.
 */
import { Transform } from "prosemirror-transform";
import { expect, test } from "vitest";
import type { NumberingDefinitions } from "../../../model/numberingDefinitions";
import { schema } from "../../schema/schema";
import { p } from "../../schema/testDocs";
import { fromProseDoc } from "./fromProseDoc";
import { documentOf, para, styled } from "./testModel";
import { toProseDoc } from "./toProseDoc";

/**
 * No `listMarker` is set here: `numberAsInDocument` gives new numbers only to items where it is
 * null.
 */
const item = (numId: number, ilvl = 0) =>
  p({ numPr: { numId, ilvl }, listIsBullet: numId === 1, listNumFmt: "decimal" }, "a");

test("lists that were made here get definitions of their own, whatever the file has", () => {
  const numbering: NumberingDefinitions = {
    abstractNums: [
      { abstractNumId: 0, levels: [{ ilvl: 0, numFmt: "decimal", lvlText: "Chapter %1" }] },
    ],
    nums: [{ numId: 2, abstractNumId: 0 }],
  };
  // Number 2 is taken in the file, so the editor's lists 2, 1 and 3 become 3, 4 and 5. The second
  // save must find these lists again, or `nums` would grow past one from the file plus three.
  const doc = schema.node("doc", null, [item(2), item(2, 1), item(1), item(3)]);
  // Each report starts from the one before.
  const after = fromProseDoc(doc, fromProseDoc(doc, documentOf([para("a")], { numbering })));
  const ids = after.package.document.content.map((block) =>
    block.type === "paragraph" ? block.formatting?.numPr?.numId : undefined,
  );
  expect(ids).toEqual([3, 3, 4, 5]);
  expect(after.package.numbering.nums).toHaveLength(4);
});

const pPr = { indentLeft: 720, indentFirstLine: -360, hangingIndent: true };
const bullets: NumberingDefinitions = {
  abstractNums: [{ abstractNumId: 0, levels: [{ ilvl: 0, numFmt: "bullet", lvlText: "•", pPr }] }],
  nums: [{ numId: 1, abstractNumId: 0 }],
};
const numPr = { numId: 1, ilvl: 0 };

test("a new item leaves its indents to its list", () => {
  const book = documentOf([styled({ numPr, ...pPr, indentLeft: 900 }, "ab")], {
    numbering: bullets,
  });
  // Position 2 lies between "a" and "b", as the paragraph opens at 0 and its text starts at 1.
  const { doc } = new Transform(toProseDoc(book)).split(2);
  const [, added] = fromProseDoc(doc, book).package.document.content;
  // 900 stays because the list has 720; the first line equals the list's and is dropped.
  expect(added).toMatchObject({ formatting: { numPr, indentLeft: 900 } });
  expect(added).not.toHaveProperty("formatting.hangingIndent");
});

test("a new item says itself what it has from its style in place of its list", () => {
  const [styleId, indentLeft] = ["Verse", 900];
  const styles = { styles: [{ styleId, type: "paragraph", pPr: { indentLeft } } as const] };
  // The style has the same 900, but without it on the paragraph the list's 720 would win over the
  // style.
  const doc = schema.node("doc", null, [p({ styleId, indentLeft, numPr }, "a")]);
  const saved = fromProseDoc(doc, documentOf([], { styles, numbering: bullets }));
  expect(saved.package.document.content).toMatchObject([
    { formatting: { styleId, indentLeft, numPr } },
  ]);
});
