/*
 * Tests the commands that change marks, from the outside: a document is built from a short
 * notation, a command runs on it, and the result is printed and compared. In the notation "|" is
 * the cursor and "[" and "]" are the ends of the selection; the printed marks leave out attributes
 * that have their default value. The last test checks the cost of a command on a long document,
 * together with undo and redo.
 */
import { redo, undo } from "prosemirror-history";
import type { Node } from "prosemirror-model";
import { AllSelection, type EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import type { EditorCommand } from "../base/extension";
import * as commands from "../commands";
import { singletonManager } from "../schema";
import { marked, p, run, show, stateOf } from "../testDocs";
import { clearFormatting } from "./clearFormatting";
import { changeFontSizes } from "./fontSizes";
import { getHyperlinkAttrs } from "./hyperlinkCommands";

const LINK = { hyperlink: { href: "#a" } };
/**
 * Looked up by name, so that the registration of the command is tested too.
 */
const insertFootnote = (id: number) => singletonManager.getCommand("insertFootnote")?.(id);

/** At a cursor an "x" is typed after the command. */
test.each<[string, EditorCommand | undefined, (string | Node)[], string]>([
  ["a size for the next text", commands.setFontSize(28), ["on|e"], "on<fontSize{size:28}>x|</>e"],
  [
    "a size for the selected text",
    commands.setFontSize(28),
    [marked("o[n", { bold: {}, fontSize: { size: 20 } }), "e]"],
    "<bold fontSize{size:20}>o</><bold fontSize{size:28}>[n</><fontSize{size:28}>e]</>",
  ],
  [
    "a step for each size",
    changeFontSizes((size = 20) => size + 2),
    [marked("o[n", { bold: {}, fontSize: { size: 28 } }), "e]"],
    "<bold fontSize{size:28}>o</><bold fontSize{size:30}>[n</><fontSize{size:22}>e]</>",
  ],
  [
    "a colour that is none",
    commands.setTextColor({ themeTint: "80" }),
    [marked("[one]", { textColor: { rgb: "FF0000" } })],
    "[one]",
  ],
  ["no highlight", commands.setHighlight("none"), [marked("[one]", { highlight: {} })], "[one]"],
  [
    "a superscript for a subscript",
    commands.toggleSuperscript,
    [marked("[one]", { subscript: {} })],
    "<superscript>[one]</>",
  ],
  [
    "no formatting, but comments, changes and notes",
    clearFormatting,
    [
      marked("[one", { ...LINK, comment: {}, insertion: {} }),
      marked("2]", { footnoteRef: { id: "2" }, bold: {} }),
    ],
    "<comment insertion>[one</><footnoteRef{id:2}>2]</>",
  ],
  [
    "a link",
    commands.setHyperlink("#b", ""),
    ["o[n", marked("e]", LINK)],
    "o<hyperlink{href:#b}>[ne]</>",
  ],
  ["a link for nothing", commands.setHyperlink("#b"), ["on|e"], "declined"],
  [
    "no link around the cursor",
    commands.removeHyperlink,
    [marked("on|e", LINK), marked("two", { ...LINK, bold: {} })],
    "onx|e<bold hyperlink{href:#a}>two</>",
  ],
  ["no link behind one", commands.removeHyperlink, [marked("one|", LINK)], "declined"],
  [
    "a new link in bold text",
    commands.insertHyperlink("two", "#b"),
    [marked("one [1]", { bold: {} })],
    "<bold>one </><hyperlink{href:#b}>two</><bold>x|</>",
  ],
  [
    "a footnote behind bold text",
    insertFootnote(3),
    [marked("one|", { bold: {} })],
    "<bold>one</><footnoteRef{id:3}>3</><bold>x|</>",
  ],
])("%s", (_what, command, content, expected) => {
  // A command that does not exist leaves no state, and one that refuses is expected to print as
  // "declined".
  const state = command && run(stateOf(p({}, ...content)), command);
  const isCursor = state?.selection.empty;
  // Marks stored for the next text are not part of the document. The typed letter makes them
  // visible, and shows that a link or a note's mark does not run on into new text.
  expect(show(isCursor ? state.apply(state.tr.insertText("x")) : state)).toBe(expected);
});

test("an empty paragraph remembers the formatting that is chosen in it", () => {
  // The font is never touched by the command. It must survive the new size, which replaces 22 by
  // 28 in what the paragraph remembers.
  const remembered = { fontFamily: { ascii: "Georgia" }, fontSize: 22 };
  const larger = run(
    stateOf(p({ defaultTextFormatting: remembered }, "|")),
    commands.setFontSize(28),
  );
  expect(show(larger)).toBe("|{defaultTextFormatting:{fontSize:28,fontFamily:{ascii:Georgia}}}");
  const typed = larger?.apply(larger.tr.insertText("x"));
  // The pattern has no end, so whatever is printed behind the typed letter is left open.
  expect(show(typed)).toMatch(/^<fontSize{size:28} fontFamily{ascii:Georgia}>x/);
});

// The rows stand for a link that begins inside the selection, a cursor within a link, and a cursor
// behind one, where the link no longer applies.
test.each<[(string | Node)[], string | undefined]>([
  [["one [two ", marked("thr]ee", LINK)], "#a"],
  [[marked("on|e", LINK)], "#a"],
  [[marked("one|", LINK)], undefined],
])("the link at the selection in %s", (content, href) => {
  expect(getHyperlinkAttrs(stateOf(p({}, ...content)))?.href).toBe(href);
});

// A step takes up to a millisecond in a long book, and a book has thousands of paragraphs.
test.each([
  ["a font", commands.setFontFamily("Georgia")],
  ["bold", commands.toggleBold],
  ["an alignment", commands.setAlignment("center")],
  ["a style", commands.applyStyle("Title", { runFormatting: { bold: true } })],
])("a whole book takes one step for %s, and one back to the same blocks", (_what, command) => {
  // Plain and italic pieces alternate, so they cannot merge: the paragraph keeps 1200 separate
  // texts, and a step for each would show in the count.
  const pieces = Array.from({ length: 600 }, () => ["six", marked("ten", { italic: {} })]);
  const plain = stateOf("one", p({}, ...pieces.flat()), "four");
  const book = plain.apply(plain.tr.setSelection(new AllSelection(plain.doc)));
  let steps = 0;
  // The command gets a dispatch of the test's own, which counts the steps of each transaction
  // before passing it on.
  const formatted = run(book, (state, dispatch) =>
    command(state, (tr) => {
      steps += tr.steps.length;
      dispatch?.(tr);
    }),
  );
  // The second value guards against a command that does nothing and would therefore pass as cheap.
  expect([steps, formatted?.doc.eq(book.doc)]).toEqual([1, false]);
  const undone = formatted && run(formatted, undo);
  // Compares by identity, which is stricter than eq: undo has to bring back the very same block
  // objects and not equal copies.
  expect(undone?.doc.children.every((block, index) => block === book.doc.child(index))).toBe(true);
  // Position 7 is behind the first letter of the second paragraph, as "one" takes up 0 to 5. Being
  // kept out of the history, the text acts like a change from elsewhere that undo must leave in
  // place.
  const noteBetween = (state: EditorState) =>
    state.apply(state.tr.insertText("note", 7).setMeta("addToHistory", false));
  // Undo has to take the formatting off the added text as well, which took on the marks around it.
  const undoneBefore = formatted && run(noteBetween(formatted), undo);
  expect(undoneBefore?.doc.eq(noteBetween(book).doc)).toBe(true);
  const redone = undoneBefore && run(undoneBefore, redo);
  // The fallback to book only satisfies the types: without a formatted state the first check has
  // already failed.
  expect(redone?.doc.eq(noteBetween(formatted ?? book).doc)).toBe(true);
});
