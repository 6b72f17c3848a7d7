/*
 * Checks that rewriting a passage alters as little as it can. Each case builds a document whose
 * brackets mark the passage, rewrites that selection with new paragraphs, and compares the whole
 * document written out as a string, so that lost marks, notes or paragraph settings show up too.
 * The last test does the same while changes are tracked.
 */
import type { Node } from "prosemirror-model";
import { expect, test } from "vitest";
import { schema } from "../../../editor/schema/schema";
import { marked, p, row, show, stateOf } from "../../../editor/schema/testDocs";
import { showChanges, suggestingState } from "../../../editor/state/changes/testChanges";
import { rewritePassage } from "./rewritePassage";

const italic = (text: string) => marked(text, { italic: {} });
const note = marked("1", { footnoteRef: { id: "1" } });
/**
 * Reads as a line break inside one paragraph, so the passage has two lines there and takes two
 * replacement texts.
 */
const lineBreak = schema.node("hardBreak");

// In the case with three old paragraphs and two new ones, the first new text shares most with the
// first old one and the second with the third. The middle one gets nothing and is removed.
test.each<[string, (string | Node)[], string[], string]>([
  [
    "changes only the words that differ",
    [p({}, "[She ", italic("really"), " runned home.]")],
    ["She really ran home, at last."],
    "She <italic>really</> ran home, at last.",
  ],
  [
    "keeps notes beside their words, and the spaces around the passage",
    [p({}, "A[ bell", note, " rung ]twice")],
    ["great bell rang"],
    "A great bell<footnoteRef{id:1}>1</> rang twice",
  ],
  [
    "rewrites each paragraph in its place",
    [p({ alignment: "center" }, "[One bell."), "", row("Two bell.", "Three bell.]")],
    ["One bell!", "Two bells.", "Three bells."],
    "One bell!{alignment:center} /  / table(tableRow(tableCell(Two bells.) / tableCell(Three bells.)))",
  ],
  [
    "keeps line breaks",
    [p({}, "[Roses are red", lineBreak, "violets are blue]")],
    ["Roses were red", "violets were blue"],
    "Roses were redhardBreak()violets were blue",
  ],
  [
    "makes new paragraphs that look like the old one",
    [p({ alignment: "center" }, "[He ", italic("ran"), ". She stayed.]"), "End"],
    ["He ran.", "She stayed."],
    "He <italic>ran</>.{alignment:center} / She stayed.{alignment:center} / End",
  ],
  [
    "takes a paragraph away that has gone into another",
    ["[The bell rang.", "Nobody came.", "The tide turned.]"],
    ["The bell rang, and nobody came.", "The tide turned."],
    "The bell rang, and nobody came. / The tide turned.",
  ],
  ["deletes the passage", ["The [bell", "rang] twice"], [], "The  /  twice"],
])("%s", (_what, blocks, paragraphs, expected) => {
  const { doc, selection, tr } = stateOf(...blocks);
  rewritePassage(tr, selection, paragraphs);
  // Catches a case that would pass without any change being made.
  expect(tr.doc.eq(doc)).toBe(false);
  expect(show(stateOf(...tr.doc.children))).toBe(`|${expected}`);
});

test("only the letters that differ are tracked", () => {
  const state = suggestingState("[The bell rung]");
  const { selection, tr } = state;
  rewritePassage(tr, selection, ["The bell rang"]);
  // From "rung" to "rang" one letter differs, so the rest of the word must stay untracked.
  expect(showChanges(state.apply(tr))).toContain("The bell r{-1 u}{+2 a}");
});
