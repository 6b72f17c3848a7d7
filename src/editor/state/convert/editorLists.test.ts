import { expect, test } from "vitest";
import type { NumberingDefinitions } from "../../../model/numberingDefinitions";
import { schema } from "../../schema/schema";
import { p } from "../../schema/testDocs";
import { fromProseDoc } from "./fromProseDoc";
import { documentOf, para, styled } from "./testModel";

/** A list definition for each number format, from 1 on. */
const listsOf = (...formats: string[]): NumberingDefinitions => ({
  abstractNums: formats.map((numFmt, abstractNumId) => ({
    abstractNumId,
    levels: [{ ilvl: 0, numFmt, lvlText: "%1." }],
  })),
  nums: formats.map((_numFmt, abstractNumId) => ({ numId: abstractNumId + 1, abstractNumId })),
});

const made = (numId: number) =>
  p({ numPr: { numId, ilvl: 0 }, listIsBullet: numId === 1, listNumFmt: "decimal" }, "a");

test.each([
  ["the document has them under the same numbers", listsOf("bullet", "decimal"), "1 2", 2],
  ["it has them under others", listsOf("decimal", "bullet", "decimal"), "2 1", 3],
  ["its numbered list is in use", listsOf("bullet", "bullet", "decimal"), "1 4", 4],
  ["it has none", listsOf(), "1 2", 2],
])("new lists when %s", (_what, numbering, expected, count) => {
  const used = styled({ numPr: { numId: 3 } }, "used");
  const before = documentOf([numbering.nums.length === 3 ? used : para("a")], { numbering });
  const doc = schema.node("doc", null, [made(1), made(2)]);
  // Each report starts from the one before.
  const after = fromProseDoc(doc, fromProseDoc(doc, before));
  const ids = after.package.document.content.map((block) =>
    block.type === "paragraph" ? block.formatting?.numPr?.numId : undefined,
  );
  expect(ids.join(" ")).toBe(expected);
  expect(after.package.numbering.nums).toHaveLength(count);
});
