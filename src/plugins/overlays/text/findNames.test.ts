/*
 * Checks which names the pattern finds in flattened text, and that the hits lead back to the right
 * places in the document. Each row builds a document, searches its combined text, turns the hits
 * into document ranges through posMap and reads the text there.
 */
import { expect, test } from "vitest";
import { schema } from "../../../editor/schema/schema";
import { marked, p, stateOf } from "../../../editor/schema/testDocs";
import { collectDocText, getHitRange } from "./flattenText";
import { buildNamePattern } from "./wholeWords";

const LINE_BREAK = schema.node("hardBreak");
const NAMES = ["Ann", "Anna Maria", "Mr. Pell", "José", "O'Brien", "Пётр"];

// The number of a note is flattened to a single object character, so "Ann" with note 12 is not
// read as "Ann12".
test.each([
  ["a name that ends its paragraph", ["He met Ann", "The end"], ["Ann"]],
  ["a name before a line break", [p({}, "Ann", LINE_BREAK, "said")], ["Ann"]],
  ["a name in two formats", [p({}, "A", marked("nn", { bold: {} }), " said")], ["Ann"]],
  ["a name with a note", [p({}, "Ann", marked("12", { footnoteRef: { id: 4 } }))], ["Ann"]],
  ["a name around deleted text", [p({}, "An", marked("i", { deletion: {} }), "n")], ["Anin"]],
  ["the longest name, and its possessive", ["anna maria’s Ann"], ["anna maria", "Ann"]],
  ["a title before a fixed space", ["Mr.\u00A0Pell"], ["Mr.\u00A0Pell"]],
  ["any apostrophe", ["O’Brien, O'Brien"], ["O’Brien", "O'Brien"]],
  ["names of other alphabets", ["José и Пётр"], ["José", "Пётр"]],
  ["no part of a word", ["Annual Joséa éAnn Ann_ Ann2 Пётра"], []],
])("finds %s", (_what, blocks, found) => {
  const { doc } = stateOf(...blocks);
  const { combined, posMap } = collectDocText(doc);
  const hits = [...combined.matchAll(buildNamePattern(NAMES)!)].map(({ 0: name, index }) => {
    const { from, to } = getHitRange(posMap, index, index + name.length);
    // Reads the document and not the flattened text, so deleted letters inside a range come back:
    // the search sees "Ann", the range holds "Anin".
    return doc.textBetween(from, to);
  });
  expect(hits).toEqual(found);
});
