/*
 * Checks what styles do to paragraphs and runs when commands change them, and what of it is left
 * in a saved document. The tests build a model document from `styles`, turn it into an editing
 * document, run commands through `perform` and convert the result back with `fromProseDoc`. They
 * look at what a paragraph or run still says itself, or compare the edited document with the same
 * one read again. The plugin and the conversion get the same `styles`, so that both agree about a
 * style.
 */
import type { Node } from "prosemirror-model";
import { AllSelection, EditorState, TextSelection } from "prosemirror-state";
import { expect, test } from "vitest";
import type { TextFormatting } from "../../../model/formatting";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import type { EditorCommand } from "../../schema/base/extension";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { applyStyle, generateTOC, setIndentFirstLine } from "../../schema/commands";
import { clearFormatting } from "../../schema/marks/clearFormatting";
import { replacingMarks } from "../../schema/marks/currentMarks";
import { isListItem } from "../../schema/paragraphs/listItems";
import { splitBlockClearBorders } from "../../schema/paragraphs/splitBlockClearBorders";
import { insertTable } from "../../schema/tables/insertTable";
import { paragraphsIn } from "./commentRanges";
import { fromProseDoc } from "./fromProseDoc";
import { paragraphStylesPlugin } from "./paragraphStyles";
import { resolverOf } from "./styleResolver";
import { documentOf, run, show, showSet, styled } from "./testModel";
import { toProseDoc } from "./toProseDoc";

/**
 * The styles differ where the tests need it: Title names a next style and Scene names none, Letter
 * shares its italics with Quote and its small caps with Scene, and TOC1 is as bold as the word
 * that passes through it.
 */
const styles: StyleDefinitions = {
  docDefaults: {
    rPr: {
      fontSize: 24,
      fontFamily: { ascii: "Calibri", hAnsi: "Calibri", hAnsiTheme: "minorHAnsi" },
    },
  },
  styles: [
    { styleId: "Normal", type: "paragraph", default: true, pPr: { spaceAfter: 120 } },
    { styleId: "Body", type: "paragraph", pPr: { indentFirstLine: 360 } },
    {
      styleId: "Title",
      type: "paragraph",
      next: "Body",
      pPr: { alignment: "center", outlineLevel: 0 },
      rPr: { bold: true, allCaps: true, fontSize: 40 },
    },
    { styleId: "Item", type: "paragraph", pPr: { numPr: { numId: 7 } } },
    { styleId: "Scene", type: "paragraph", rPr: { smallCaps: true } },
    { styleId: "Letter", type: "paragraph", rPr: { italic: true, smallCaps: true } },
    { styleId: "Quote", type: "paragraph", rPr: { italic: true } },
    { styleId: "TOC1", type: "paragraph", pPr: { spaceAfter: 60 }, rPr: { bold: true } },
  ],
};

/** The state with the cursor in the text "one", and the document around it. */
function open(styleId: string, cursor: number) {
  const book = documentOf([styled({ styleId }, "one")], { styles });
  const doc = toProseDoc(book, { styles });
  // Position 0 lies before the paragraph and 1 before its first letter, so 4 is the end of "one"
  // and 3 lies between "n" and "e".
  const selection = TextSelection.create(doc, cursor);
  const state = EditorState.create({
    doc,
    selection,
    plugins: [paragraphStylesPlugin(() => styles)],
  });
  return { book, state };
}

/**
 * Gives the state that the command's transaction leads to. A missing command, or one that
 * dispatches nothing, leaves the state as it was, so a test has to make sure itself that something
 * happened.
 */
function perform(state: EditorState, command: EditorCommand | undefined): EditorState {
  let after = state;
  command?.(state, (tr) => {
    after = state.apply(tr);
  });
  return after;
}

test.each([
  ["behind a title", "Title", 4, [], "{styleId:Title}one / {styleId:Body}x"],
  ["within a title", "Title", 3, [], "{styleId:Title}on / {styleId:Title}xe"],
  ["where the style names no next one", "Scene", 4, [], "{styleId:Scene}one / {styleId:Scene}x"],
  [
    "behind a title, and Backspace",
    "Title",
    4,
    [setIndentFirstLine(0)],
    "{styleId:Title}one / {styleId:Body,indentFirstLine:0}x",
  ],
])(
  "Enter %s: the new paragraph says no more than its style, nor does its text",
  (_where, ...given) => {
    const [styleId, cursor, commands, expected] = given;
    const { book, state } = open(styleId, cursor);
    const next = [splitBlockClearBorders, ...commands].reduce(perform, state);
    // The marks have to be stored before the text goes in, because `insertText` gives its text the
    // stored marks.
    const typed = next.apply(next.tr.setStoredMarks(replacingMarks(next)).insertText("x"));
    const saved = [typed, next].map(({ doc }) => {
      const blocks = paragraphsIn(fromProseDoc(doc, book).package.document.content);
      return blocks.map((block) => showSet(block.formatting) + show(block)).join(" / ");
    });
    // The first "x" of an expected string is the typed letter. Without it the string tells what
    // was there before typing: "xe" becomes "e".
    expect(saved).toEqual([expected, expected.replace("x", "")]);
  },
);

test.each([
  ["a table", "Title", insertTable(1, 2)],
  ["a table below a list item", "Item", insertTable(1, 2)],
  ["a table of contents", "Title", generateTOC],
])("%s looks the same when it is read again", (_what, styleId, command) => {
  const { book, state } = open(styleId, 4);
  const { doc } = perform(state, command);
  const reopened = toProseDoc(fromProseDoc(doc, book), { styles });
  // A command that did nothing would leave one block, and the comparison below would then prove
  // nothing.
  expect(doc.childCount).toBeGreaterThan(1);
  expect(looksIn(doc)).toEqual(looksIn(reopened));
});

/**
 * Collects how each text block looks, also within table cells: merged attributes, whether it is a
 * list item, and the names of its marks. The values of the marks are not compared.
 */
function looksIn(doc: Node): object[] {
  const looks: object[] = [];
  doc.descendants((node) => {
    if (!node.isTextblock) return;
    const attrs = paragraphAttrs(node);
    const { spaceAfter, indentLeft, indentFirstLine, alignment } = attrs;
    const isItem = isListItem(attrs);
    const marks = node.children.map((text) => text.marks.map(({ type }) => type.name));
    looks.push({ spaceAfter, indentLeft, indentFirstLine, alignment, isItem, marks });
  });
  return looks;
}

test("another style takes what the old one gave, and clearing takes the rest", () => {
  const paragraph = styled(
    { styleId: "Letter" },
    run("slanted "),
    run("loud", LOUD),
    run("upright", OFF),
  );
  const book = documentOf([paragraph], { styles });
  const doc = toProseDoc(book, { styles });
  const selection = new AllSelection(doc);
  const state = EditorState.create({
    doc,
    selection,
    plugins: [paragraphStylesPlugin(() => styles)],
  });
  const looksAfter = (command: EditorCommand, before = state) => {
    const after = perform(before, command);
    const [saved] = paragraphsIn(fromProseDoc(after.doc, book).package.document.content);
    const runs = saved?.content.filter((item) => item.type === "run") ?? [];
    return { after, looks: runs.map(({ formatting }) => formatting ?? {}) };
  };
  expect(looksAfter(toStyle("Quote")).looks).toEqual([{}, LOUD, OFF]);
  const { after, looks } = looksAfter(toStyle("Scene"));
  // Quote was italic too, so the third run still had to switch italics off. Scene is not, so that
  // run has nothing left to say, while the bold of the second came from no style and stays.
  expect(looks).toEqual([{}, LOUD, {}]);
  expect(looksAfter(clearFormatting, after).looks).toEqual([{}, {}, {}]);
  expect(looksAfter(clearFormatting).looks).toEqual([{}, {}, {}]);
});

test.each([
  ["a body text", "Body", false],
  ["a body text that is saved in between", "Body", true],
  ["a bold title", "Title", false],
])("a bold word in %s is so by itself when it has passed a bold style", (_what, styleId, saves) => {
  let book = documentOf([styled({ styleId }, "plain ", run("loud", LOUD))], { styles });
  let doc = toProseDoc(book, { styles });
  for (const next of ["TOC1", "Body"]) {
    // Without a given selection the cursor stands at the start, so the style goes to the only
    // paragraph.
    const state = EditorState.create({ doc, plugins: [paragraphStylesPlugin(() => styles)] });
    doc = perform(state, toStyle(next)).doc;
    if (saves) book = fromProseDoc(doc, book);
    if (saves) doc = toProseDoc(book, { styles });
  }
  const [saved] = paragraphsIn(fromProseDoc(doc, book).package.document.content);
  // Under TOC1 the word's own bold equals that of the style. It must not vanish with the style,
  // and "plain " must not keep the bold that it had there.
  expect(saved?.content).toEqual([run("plain "), run("loud", LOUD)]);
});

const toStyle = (styleId: string) =>
  applyStyle(styleId, resolverOf(styles).resolveParagraphStyle(styleId));

const LOUD: TextFormatting = { bold: true, boldCs: true };
const OFF: TextFormatting = { italic: false, italicCs: false };
