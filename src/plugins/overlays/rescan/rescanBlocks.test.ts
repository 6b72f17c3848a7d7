/*
 * Compares partial rescans with full scans over 400 rounds of random edits. Each round changes the
 * document, finds the names from scratch as the reference, and expects rescanBlocks and
 * rescanLines to return the same ranges from the former items and the former document. It also
 * checks that words the change left intact are found again at their moved positions. The result of
 * one round is the input of the next.
 */
import type { Node } from "prosemirror-model";
import { Transform } from "prosemirror-transform";
import { expect, test } from "vitest";
import { schema } from "../../../editor/schema/schema";
import { marked, stateOf } from "../../../editor/schema/testDocs";
import { collectDocText, type FlattenedText, getHitRange } from "../text/flattenText";
import { findTextChange, isWordIntact, moveRange, type TextRange } from "../text/textChange";
import { buildNamePattern } from "../text/wholeWords";
import { rescanBlocks, rescanLines } from "./rescanBlocks";

const NAMES = buildNamePattern(["Ann", "Anna", "Bo"])!;
/**
 * Pieces join into other names or spoil them: "a" written after "Ann" makes "Anna", and "na" makes
 * a word that is no name.
 */
const PIECES = ["Ann", "a", " ", "Bo", ", ", "na"];

const findNames = ({ combined, posMap }: FlattenedText): TextRange[] =>
  Array.from(combined.matchAll(NAMES), ({ 0: name, index }) =>
    getHitRange(posMap, index, index + name.length),
  );

test("whatever is written, marks stay on their words, and a rescan finds what a new scan would", async () => {
  const random = createRandom();
  const pick = <Item>(items: readonly Item[]): Item => items[random(items.length)]!;
  const writeText = () => Array.from({ length: random(12) }, () => pick(PIECES)).join("");
  let doc = stateOf(...Array.from({ length: 6 }, writeText)).doc;
  let items: readonly TextRange[] = findNames(collectDocText(doc));
  for (let round = 0; round < 400; round++) {
    const before = doc;
    // Runs one to three times, since the count starts at 0, 1 or 2 and 0 is included. An edit may
    // also leave the document as it was.
    for (let edits = random(3); edits >= 0; edits--) doc = edit(doc, random, pick(PIECES));
    const found = findNames(collectDocText(doc));
    const change = findTextChange(before, doc);
    const intact = items.filter((word) => !change || isWordIntact(word, change, doc));
    const kept = intact.flatMap((word) => (change ? (moveRange(word, change) ?? []) : word));
    // Only a subset is asked for, because the edits may have written names that were not there
    // before.
    expect(found).toEqual(expect.arrayContaining(kept));

    const rescanned = await rescanBlocks(doc, { items, itemsDoc: before }, findNames);
    expect(rescanned).toEqual(found);
    expect(await rescanLines(doc, { items, itemsDoc: before }, findNames)).toEqual(found);
    // The very same array, not an equal one: callers can tell by identity that nothing has
    // changed.
    if (!change) expect(rescanned).toBe(items);
    items = rescanned;
  }
});

/** Writes, deletes or parts a paragraph anywhere. */
function edit(doc: Node, random: (end: number) => number, text: string): Node {
  const from = random(doc.content.size);
  const to = Math.min(doc.content.size, from + random(6));
  const $from = doc.resolve(from);
  // Between two blocks there is no place for text, so such a position means no edit.
  if (!$from.parent.isTextblock) return doc;
  const change = new Transform(doc);
  if (random(4) === 0) return change.insert(from, schema.node("hardBreak")).doc;
  // Bold text becomes a text node of its own, so a name can lie across several nodes.
  const written = random(2) > 0 ? schema.text(text) : marked(text, { bold: {} });
  if (random(3) > 0) return change.insert(from, written).doc;
  if (random(2) > 0) return change.split(from).doc;
  // When the end lies in a later paragraph, the deletion joins the two.
  return doc.resolve(to).parent.isTextblock ? change.delete(from, to).doc : doc;
}

/** Whole numbers from 0 to below `end`, the same in every run. */
function createRandom() {
  let seed = 7;
  return (end: number) => {
    // The product stays below 2 ** 53 and is therefore exact. The first call makes the seed 7 *
    // 48271 = 337897, so random(12) returns 1.
    seed = (seed * 48271) % 2147483647;
    return seed % end;
  };
}
