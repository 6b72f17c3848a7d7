/*
 * Checks which quotations are found in a text and how long ones are cut for drawing. The first
 * table runs whole paragraphs through flattening, `findDialogue` and `listSpeeches`; the second
 * gives `splitDialogueSpan` a made-up span and compares only the lengths of the pieces.
 */
import { expect, test } from "vitest";
import { stateOf } from "../../editor/schema/testDocs";
import { collectDocText } from "../overlays/text/flattenText";
import { findDialogue, listSpeeches } from "./findDialogue";
import { splitDialogueSpan } from "./splitDialogueSpan";

// Each row holds a description, the paragraphs and the quotations expected, marks included.
test.each([
  ["both kinds of marks", ['“Yes, "he" did,” and "no".'], ['“Yes, "he" did,”', '"no"']],
  ["no empty quotation", ['"" and “ ”'], []],
  ["a speech over two paragraphs", ["“One.", "“Two,” he said."], ["“One.", "“Two,”"]],
  ["the same in straight marks", ['"One.', '"Two," he said.'], ['"One.', '"Two,"']],
  ["no inches", [`5'10" tall, he said "yes".`, `6" tall`], ['"yes"']],
  ["German quotations", ["„Ja“, sagte er. „Nein“"], ["„Ja“", "„Nein“"]],
  ["French and Japanese ones", ["Il dit : « Non. »", "「いいえ」と"], ["« Non. »", "「いいえ」"]],
  [
    "British ones",
    ["‘It isn’t the boys’ “house”,’ he said, ‘is it?’", "A ‘folly’ of Anna’s. ‘Yes. And"],
    ["‘It isn’t the boys’ “house”,’", "‘is it?’", "‘folly’"],
  ],
  ["a long British speech", ["‘One.", "‘Two,’ he said."], ["‘One.", "‘Two,’"]],
  [
    "the same in straight marks",
    ["'It isn't Anna's,' he said. 'No.'"],
    ["'It isn't Anna's,'", "'No.'"],
  ],
  [
    "no quotation within a speech",
    ["“No ‘no’, ‘no’ or ‘no’.” “Oh?”"],
    ["“No ‘no’, ‘no’ or ‘no’.”", "“Oh?”"],
  ],
])("finds %s", (_what, paragraphs, quotations) => {
  const { doc } = stateOf(...paragraphs);
  const { combined, posMap } = collectDocText(doc);
  const spans = listSpeeches(findDialogue(combined, posMap));
  // Read back from the document by position rather than from `span.text`, so a wrong mapping of
  // positions fails too.
  expect(spans.map(({ from, to }) => doc.textBetween(from, to))).toEqual(quotations);
});

// In the second row the sentence ends at index 150, past the least share of 99 (0.45 × 220), so
// the cut falls after its space, at 152, though a later space stands at 209. The remaining 158 fit
// in one piece.
test.each([
  ["220 positions are one piece", "a".repeat(220), [220]],
  [
    "else it ends with a sentence",
    `${"a".repeat(150)}. ${"a".repeat(57)} ${"a".repeat(100)}`,
    [152, 158],
  ],
  ["or with a word", `${"a ".repeat(110)}a`, [220, 1]],
  ["or anywhere", "a".repeat(221), [220, 1]],
])("a long quotation is drawn in pieces: %s", (_how, text, lengths) => {
  // Begins at 7 and not at 0, so that a mix-up of document positions and text offsets shows.
  const pieces = splitDialogueSpan({ from: 7, to: 7 + text.length, text });
  expect(pieces.map(({ from, to }) => to - from)).toEqual(lengths);
});
