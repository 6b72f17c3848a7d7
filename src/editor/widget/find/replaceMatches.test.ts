/*
 * Replaces "bell" in small documents and compares what their paragraphs say afterwards. Each case
 * goes the whole way: model to ProseMirror document, search, replacement, and back to the model,
 * where `show` turns every paragraph into a string. The same path is run with tracked changes off
 * and on, since `replaceMatches` works differently for the two.
 */
import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import type { BlockContent } from "../../../model/document";
import { createSuggestionModePlugin } from "../../state/changes/suggestionModePlugin";
import { paragraphsIn } from "../../state/convert/commentRanges";
import { fromProseDoc } from "../../state/convert/fromProseDoc";
import { documentOf, para, run, show, table } from "../../state/convert/testModel";
import { toProseDoc } from "../../state/convert/toProseDoc";
import { findOnPages } from "./findOnPages";
import { replaceMatches } from "./replaceMatches";

const text = (value: string) => ({ type: "text" as const, text: value });

/**
 * The id 7 is short enough to survive the masking in `replaceIn`, so expectations can tell this
 * insertion from one made by the replacement.
 */
const insertedBy = (author: string, words: string) => ({
  type: "insertion" as const,
  info: { id: 7, author },
  content: [run(words)],
});

/** What a document says after "bell" was replaced everywhere. */
function replaceIn(
  content: readonly BlockContent[],
  replacement: string,
  isTracked = false,
): string[] {
  const document = documentOf(content);
  const doc = toProseDoc(document);
  const matches = findOnPages(doc, "bell", { matchCase: false, matchWholeWord: false });
  // The matches are positions in `doc`, so the state has to start from that same document. The
  // plugin is there in both modes; `replaceMatches` reads from its state whether changes are
  // tracked and who the author is.
  const state = EditorState.create({
    doc,
    plugins: [createSuggestionModePlugin(isTracked, "Ann")],
  });
  const after = state.apply(replaceMatches(state, matches, replacement)).doc;
  const { content: blocks } = fromProseDoc(after, document).package.document;
  // Ids of new changes differ between runs, so any number of nine or more digits becomes N.
  // `paragraphsIn` also reaches into tables, which is why a cell shows up as a plain entry.
  return paragraphsIn(blocks).map((one) => show(one).replace(/\d{9,}/g, "N"));
}

// With a note inside the word, the match has two ranges: "be" becomes "gong", "ll" becomes
// nothing, and the note stays between. Where only the formatting changes inside the word, the new
// text takes that of the first letter.
test.each([
  ["twice in a paragraph", para("A bell, a bell."), "A gong, a gong."],
  ["like its first letter", para("a ", run("be", { bold: true }), "ll"), "a  {bold:true}gong"],
  [
    "around a note",
    para(run([text("be"), { type: "footnoteRef", id: 7 }, text("ll s")])),
    "gong <footnoteRef> s",
  ],
  [
    "behind a page break",
    para(run([text("a"), { type: "break", breakType: "page" }, text("bell")])),
    "a<break> gong",
  ],
  [
    "behind hyphens",
    para(run([text("x"), { type: "noBreakHyphen" }, text("y\u2011bell")])),
    "x<noBreakHyphen>y\u2011gong",
  ],
  ["beside a tab", para(run([{ type: "tab" }, text("bell")])), "<tab> gong"],
  ["in a cell", table(["a bell"]), "a gong"],
  ["that is new itself", para("a ", insertedBy("Ann", "bell")), "a  insertion 7(gong)"],
])("%s", (_where, block, expected) => {
  // The match in the last paragraph makes the replacement span several blocks, so positions must
  // be converted for each block separately.
  expect(replaceIn([para(), block, para("last bell")], "gong")).toEqual([
    "",
    expected,
    "last gong",
  ]);
});

test("nothing at all can take the place of words", () => {
  // Both spaces around the word stay, hence two in a row.
  expect(replaceIn([para("a bell rings")], "")).toEqual(["a  rings"]);
});

// The replacement is made as Ann. Her own insertion of "bell" simply disappears, while Bob's stays
// with a deletion inside it, and the new word follows as a separate insertion.
test.each([
  [
    "stay beside the new ones",
    para("a bell rings"),
    "a  deletion N(bell) insertion N(gong)  rings",
  ],
  ["go if the author added them", para(insertedBy("Ann", "bell")), "insertion N(gong)"],
  [
    "stay if somebody else did",
    para(insertedBy("Bob", "bell")),
    "insertion 7(deletion N(bell)) insertion N(gong)",
  ],
])("while changes are tracked, the old words %s", (_which, paragraph, expected) => {
  expect(replaceIn([paragraph], "gong", true)).toEqual([expected]);
});
