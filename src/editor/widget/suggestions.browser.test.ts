/*
 * Plays random edits in two editors, one that records them as suggestions and one that simply
 * makes them. After an edit the suggestions are accepted in a copy, which must read like the plain
 * text, and rejected in another, which must look like the text before all edits. Edits that
 * rightly differ beside deleted words are left out or compared less strictly. All chance comes
 * from the number of the series, so a failing one can be played again alone.
 */
import "../paged/text/HiddenEditingView.css";
import { redo, undo } from "prosemirror-history";
import type { Node } from "prosemirror-model";
import {
  EditorState,
  type Plugin,
  Selection,
  TextSelection,
  type Transaction,
} from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import type { EditorView } from "prosemirror-view";
import { expect, onTestFinished, test } from "vitest";
import { EditingSession } from "../paged/text/EditingSession";
import { noteMarkOf } from "../schema/marks/noteNumbers";
import { schema, singletonManager } from "../schema/schema";
import { drawnTable } from "../schema/tables/testTables";
import { marked, p } from "../schema/testDocs";
import { acceptChange, rejectChange } from "../state/changes/resolveChange";
import { createSuggestionModePlugin } from "../state/changes/suggestionModePlugin";
import { showChanges } from "../state/changes/testChanges";
import { findOnPages } from "./find/findOnPages";
import { replaceMatches } from "./find/replaceMatches";

/** The first and the last one. A fault names its series: VITE_SERIES=17-17 plays that one again. */
const [FIRST = 1, LAST = 60] = import.meta.env.VITE_SERIES?.split("-").map(Number) ?? [];
const EDITS_PER_SERIES = 8;

test("random suggestions can be rejected, and accepted as if the text had been written without them", () => {
  const suggesting = openView([createSuggestionModePlugin(true, "Ann")]);
  const plain = openView([]);
  for (let series = FIRST; series <= LAST; series++) playSeries(series, suggesting, plain);
});

/**
 * Each round performs one edit in both views, starting from the same text: the plain view is set
 * anew to what the other one holds with all its changes accepted. Differences that a round
 * tolerates therefore don't pile up in the next.
 */
function playSeries(series: number, suggesting: EditorView, plain: EditorView): void {
  const chance = new Chance(series);
  const { plugins } = suggesting.state;
  suggesting.updateState(EditorState.create({ doc: randomText(chance), plugins }));
  // The text may begin with changes of another author, so the measure is the text with these
  // rejected, not the text itself.
  let original = looksOf(settle(suggesting.state, rejectChange).doc);
  const copied: DataTransfer[] = [];
  for (let round = 1; round <= EDITS_PER_SERIES; round++) {
    // Often the author goes on where the last edit has left the caret.
    if (round === 1 || chance.below(3) > 0) select(suggesting, chance);
    const before = suggesting.state;
    const acceptedBefore = settle(before, acceptChange);
    plain.updateState(stateLike(before, acceptedBefore, plain.state.plugins));
    if (!plain.state.selection.$from.parent.isTextblock) return; // only a page break is left
    const edit = randomEdit(chance, before, copied);
    if (isOtherWithout(edit, before, plain.state)) continue;
    // Beside deleted words a line that is blank for the one is not so for the other.
    const isAtDeleted = edgesOf(before) !== edgesOf(plain.state) || edit.name.startsWith("drag");
    // The plain view goes first. A copy or cut fills the same data in both views, so what a later
    // paste finds comes from the one with suggestions. A place needs mapping only for the plain
    // view, where deleted text is missing.
    edit.perform(plain, (pos) => acceptedBefore.mapping.map(pos));
    edit.perform(suggesting, (pos) => pos);

    const after = suggesting.state;
    const shown = [before, after].map(showChanges).join("\n");
    const report = `Series ${series}, edit ${round}: ${edit.name}\n${shown}\n`;
    const rejected = looksOf(settle(after, rejectChange).doc);
    // A key at the edge of a paragraph joins it to the next one for good.
    if (edit.key && !isTextBeside(edit.key, before)) original = rejected;
    else {
      const accepted = settle(after, acceptChange);
      // `wordsOf` overlooks how the text is divided into paragraphs; `linesOf` does not.
      const read = isAtDeleted ? wordsOf : linesOf;
      expect(read(accepted.doc), report).toBe(read(plain.state.doc));
      if (edit.isWriting) {
        // The caret is carried through the acceptance and compared by the text before it, since
        // equal words may stand at other positions.
        const caret = accepted.mapping.map(after.selection.head);
        const expected = textBefore(plain.state.doc, plain.state.selection.head);
        expect(textBefore(accepted.doc, caret), `${report}The caret`).toBe(expected);
      }
    }
    expect(rejected, report).toBe(original);

    // An edit that changed nothing has no step of its own, and undo would take back an earlier
    // one.
    if (!edit.isStep || after.doc === before.doc) continue;
    undo(after, suggesting.dispatch);
    expect(looksOf(suggesting.state.doc), `${report}Undone`).toBe(looksOf(before.doc));
    // Takes the state anew, because `after` knows nothing of the undoing.
    redo(suggesting.state, suggesting.dispatch);
    expect(looksOf(suggesting.state.doc), `${report}Redone`).toBe(looksOf(after.doc));
  }
}

/**
 * Accepts or rejects everything without touching a view: the command hands its transaction to the
 * callback. If it hands over none, the empty transaction stands, whose document is the old one and
 * whose mapping moves nothing.
 */
function settle(state: EditorState, how: typeof acceptChange): Transaction {
  let { tr } = state;
  how(0, state.doc.content.size)(state, (settled) => {
    tr = settled;
  });
  return tr;
}

/** What one reads, and how it is parted. */
function linesOf(node: Node): string {
  // A copied note has a number of its own.
  if (node.isText) return noteMarkOf(node) ? "<note>" : (node.text ?? "");
  const content = node.children.map(linesOf);
  // Text blocks give their bare words and the nodes around them a name with brackets, as in
  // `doc(One / a<tab>b)`.
  if (node.isTextblock) return content.join("");
  return node.isInline ? `<${node.type.name}>` : `${node.type.name}(${content.join(" / ")})`;
}

/**
 * Splits at the signs that `linesOf` puts in and drops what is empty: `doc(One /  / two)`, with an
 * empty paragraph in the middle, becomes `doc / One / two`.
 */
const wordsOf = (doc: Node) =>
  linesOf(doc)
    .split(/ \/ |\(|\)/)
    .filter(Boolean)
    .join(" / ");

/**
 * Paragraphs run together without a sign between them. Digits are dropped because a copied note
 * may show another number.
 */
const textBefore = (doc: Node, pos: number) => doc.textBetween(0, pos).replaceAll(/\d+/g, "");

/** The text with its formatting, without what only the file needs to know. */
const looksOf = (doc: Node): string =>
  JSON.stringify(doc, (name, value) =>
    /^(_.*|paraId|textId|list.*)$/.test(name) ? undefined : value,
  );

/** Whether the selection begins and ends at the edge of a paragraph. */
const edgesOf = ({ selection: { $from, $to } }: EditorState): string =>
  [
    $from.parentOffset === 0,
    $to.pos === $to.end(),
    $from.parent.childCount === 0,
    $to.parent.attrs.markChange?.type === "deletion",
  ].join();

/** The state once all changes are accepted, with the same words selected. */
function stateLike(
  { selection }: EditorState,
  { doc, mapping }: Transaction,
  plugins: readonly Plugin[],
): EditorState {
  // Mapped as cells, since a text selection between the same ends would no longer select whole
  // cells.
  if (selection instanceof CellSelection) {
    return EditorState.create({ doc, selection: selection.map(doc, mapping), plugins });
  }
  // The paragraph of an end may be gone, so the mapped position need not lie in text. The search
  // goes forward first, then back. Both ends are sought separately, which keeps the direction of
  // the selection.
  const find = (pos: number) => Selection.near(doc.resolve(mapping.map(pos)), 1).from;
  const { anchor, head } = selection;
  return EditorState.create({
    doc,
    selection: TextSelection.create(doc, find(anchor), find(head)),
    plugins,
  });
}

type Key = "Backspace" | "Delete" | "Ctrl+Backspace" | "Ctrl+Delete";

interface Edit {
  /**
   * Used in reports, but also by `isOtherWithout`, which reads its first word; for table edits it
   * is the name of the command.
   */
  name: string;
  /**
   * Set only for the deleting keys, which have exceptions of their own.
   */
  key?: Key;
  /** The caret goes behind what was written. */
  isWriting?: true;
  /** It is undone by itself. */
  isStep?: true;
  /** `placeOf` finds a place of the text with suggestions. */
  perform: (view: EditorView, placeOf: (pos: number) => number) => void;
}

/**
 * Only chooses the edit. All chance is drawn here and none in `perform`, which runs once for each
 * view, so both views get the same edit.
 */
function randomEdit(chance: Chance, state: EditorState, copied: DataTransfer[]): Edit {
  const text = chance.pick(["x", "yz", "new words", "E"]);
  // A place in the text with suggestions, which `perform` has to translate by `placeOf`.
  const place = randomSelection(state, chance).from;
  const html = {
    "text/plain": "Rab",
    "text/html": chance.pick(["<i>Rab</i>", "<p>Rab</p><p>S</p>"]),
  };
  const pressKey = (key: Key): Edit => ({ name: key, key, perform: (view) => deleteBy(view, key) });
  const take = (type: "copy" | "cut"): Edit => {
    const data = new DataTransfer();
    const perform = (view: EditorView) => {
      if (!view.state.selection.empty) clip(view, type, data);
    };
    // Listed now but filled only by `perform`, so it stays empty if the edit is left out.
    if (!state.selection.empty) copied.push(data);
    return { name: type, perform };
  };
  const paste = (data: DataTransfer): Edit => ({
    name: `paste ${JSON.stringify(data.getData("text/plain"))}`,
    isWriting: true,
    ...(data.getData("text/plain").length > 1 && { isStep: true }),
    // The caret must end up behind the pasted text, but a paste of one character or none isn't
    // expected to be a step of its own.
    perform: (view) => clip(view, "paste", data),
  });
  const change = (name: string): Edit => ({
    name,
    isStep: true,
    // A command that doesn't fit the selection, such as one for rows outside a table, changes
    // nothing, and the round then skips undo.
    perform: ({ state, dispatch }) => void singletonManager.getCommand(name)?.()(state, dispatch),
  });
  const enter = (name: string, init: KeyboardEventInit): Edit => ({
    name,
    perform: (view) => press(view, { ...init, key: "Enter" }),
  });
  // Functions, so that only the chosen edit is made: the others would draw chance and add to
  // `copied`. The paste of what was copied last stands here twice and is therefore drawn twice as
  // often.
  const edits: (() => Edit)[] = [
    () => ({ name: `type ${text}`, isWriting: true, perform: (view) => type(view, text) }),
    () => ({ ...enter("Enter", {}), isWriting: true, isStep: true }),
    () => enter("Shift+Enter", { shiftKey: true }),
    () => enter("Ctrl+Enter", { ctrlKey: true }),
    () => pressKey(chance.pick(["Backspace", "Delete", "Ctrl+Backspace", "Ctrl+Delete"])),
    () => take("cut"),
    () => take("copy"),
    () => paste(copied.at(-1) ?? dataOf(html)),
    () => paste(copied.at(-1) ?? dataOf(html)),
    () => paste(dataOf(chance.pick([html, { "text/plain": "Plain" }, { "text/plain": "P\nQ" }]))),
    () => change(chance.pick(["addRowBelow", "deleteRow", "deleteColumn", "deleteTable"])),
    () => ({ name: `replace e by ${text}`, perform: (view) => replaceAll(view, "e", text) }),
    () => ({ name: `drag to ${place}`, perform: (view, placeOf) => drag(view, placeOf(place)) }),
  ];
  return chance.pick(edits)();
}

/** What another thing is done with where deleted words no longer stand beside it. */
function isOtherWithout(
  { name, key }: Edit,
  { selection }: EditorState,
  plain: EditorState,
): boolean {
  const { $from, $to, empty } = selection;
  const isGone = (node: Node | null) => node?.attrs.markChange?.type === "deletion";
  // All that was selected had been deleted before, so the plain text has only a cursor there.
  const isOnlyDeleted = plain.selection.empty && !empty;
  if (key) {
    // A word goes on in the next paragraph.
    const isTorn = isGone($from.parent) || isGone($from.doc.resolve($from.before()).nodeBefore);
    // With Ctrl a word is meant, and beside a deleted paragraph its other half may stand beyond
    // the break.
    return isOnlyDeleted || (key.startsWith("Ctrl") && isTorn);
  }
  switch (name.split(" ")[0]) {
    case "cut":
    case "copy":
      return isOnlyDeleted;
    case "drag":
      // Both ends have to lie in the same container, be it one cell or the document itself.
      return isOnlyDeleted || $from.start(-1) !== $to.start(-1);
    case "deleteRow":
      // Without a dispatch function the command changes nothing and only tells whether it could be
      // done.
      return !singletonManager.getCommand(name)?.()(plain);
    case "Enter": {
      // An empty item leaves its list, and above a table that begins the text a line is opened.
      const isItem = [$from, plain.selection.$from].some(({ parent }) => parent.attrs.numPr);
      return isItem || plain.doc.firstChild?.type.name === "table";
    }
    default:
      return false;
  }
}

/** Whether the key has something to delete in the paragraph. */
function isTextBeside(key: Key, { selection, doc }: EditorState): boolean {
  const { $from, empty, from } = selection;
  if (!empty) return true;
  const isBackward = key.endsWith("Backspace");
  // The part of the paragraph that the key works towards.
  const [start, end] = isBackward ? [$from.start(), from] : [from, $from.end()];
  const beside = isBackward ? $from.nodeBefore : $from.nodeAfter;
  const isDeleted = (node: Node) => node.marks.some((mark) => mark.type.name === "deletion");
  // A single step looks at the nearest node alone, so a tab counts. With Ctrl any text up to the
  // edge of the paragraph counts, as long as it isn't marked as deleted, but a tab does not.
  if (!key.startsWith("Ctrl")) return beside !== null && !isDeleted(beside);
  let isText = false;
  doc.nodesBetween(start, end, (node) => {
    isText ||= node.isText && !isDeleted(node);
  });
  return isText;
}

/**
 * True when the editor has dealt with the key: `dispatchEvent` gives false once a handler has
 * prevented the default.
 */
const press = (view: EditorView, init: KeyboardEventInit): boolean =>
  !view.dom.dispatchEvent(new KeyboardEvent("keydown", { ...init, cancelable: true }));

function deleteBy(view: EditorView, name: Key): void {
  // Reversed, the key comes first: "Ctrl+Delete" gives "Delete" and "Ctrl", while "Delete" leaves
  // `control` undefined.
  const [key = "", control] = name.split("+").reverse();
  if (press(view, { key, ctrlKey: control !== undefined })) return;
  // The browser does it.
  const { selection, tr } = view.state;
  const { $from, from, empty } = selection;
  if (!empty) return;
  // Each tab, break or other leaf becomes one character, so lengths in this string are also
  // distances in the document.
  const read = (start: number, end: number) => $from.doc.textBetween(start, end, null, "\ufffc");
  if (key === "Backspace") {
    const text = read($from.start(), from);
    // The last word with all that follows it: behind "three four " this is "four ", so 5 positions
    // go. Without a word the whole text up to the caret goes.
    const word = /[\p{L}\p{N}]+[^\p{L}\p{N}]*$/u.exec(text)?.[0] ?? text;
    view.dispatch(tr.delete(from - (control ? word : text.slice(-1)).length, from));
  } else {
    const text = read(from, $from.end());
    // The same forward: before " five" the blank and the word go, 5 positions.
    const word = /^[^\p{L}\p{N}]*[\p{L}\p{N}]+/u.exec(text)?.[0] ?? text;
    view.dispatch(tr.delete(from, from + (control ? word : text.slice(0, 1)).length));
  }
}

function type(view: EditorView, text: string): void {
  // One key press for each character, so "new words" makes nine.
  for (const key of text) {
    view.dom.dispatchEvent(new KeyboardEvent("keypress", { key, charCode: key.charCodeAt(0) }));
  }
}

function clip(view: EditorView, name: "copy" | "cut" | "paste", clipboardData: DataTransfer): void {
  press(view, { key: "v", ctrlKey: true }); // and without Shift, which gives plain text
  // The event brings its own data, so the clipboard of the system stays out of the test.
  view.dom.dispatchEvent(new ClipboardEvent(name, { clipboardData, cancelable: true }));
}

function dataOf(content: Record<string, string>): DataTransfer {
  const data = new DataTransfer();
  for (const [format, text] of Object.entries(content)) data.setData(format, text);
  return data;
}

function replaceAll(view: EditorView, text: string, replacement: string): void {
  const options = { matchCase: false, matchWholeWord: false };
  const matches = findOnPages(view.state.doc, text, options);
  view.dispatch(replaceMatches(view.state, matches, replacement));
}

/** As the toolkit does it. */
function drag(view: EditorView, place: number): void {
  const { selection, tr } = view.state;
  // To be read before the selection is deleted below.
  const { slice } = view.serializeForClipboard(selection.content());
  // The target may lie behind the text that is taken out, so it moves with the deletion.
  // `deleteSelection` changes `tr` itself, and the insertion continues in the same transaction, as
  // one step.
  const pos = tr.deleteSelection().mapping.map(place);
  view.dispatch(tr.replaceRange(pos, pos, slice).setMeta("uiEvent", "drop"));
}

function select(view: EditorView, chance: Chance): void {
  view.dispatch(view.state.tr.setSelection(randomSelection(view.state, chance)));
}

/** Nobody writes among paragraphs and rows that are struck out as a whole. */
function randomSelection({ doc, selection }: EditorState, chance: Chance): Selection {
  const isGone = (node: Node | null) => node?.attrs.markChange?.type === "deletion";
  const places: number[] = [];
  doc.descendants((node, pos, parent, index) => {
    if (isGone(node)) return false;
    // Positions directly before the text blocks. One that follows a deleted sibling is left out as
    // well; the first child has no sibling, and `maybeChild` gives null for it.
    if (node.isTextblock && !isGone(parent!.maybeChild(index - 1))) places.push(pos);
    return !node.isTextblock;
  });
  const first = chance.pick(places);
  // With no paragraph to choose from, the selection stays as it is.
  if (first === undefined) return selection;
  // The 1 steps into the paragraph, and both of its edges are possible: "Yes" before position 10
  // gives 11 to 14.
  const placeIn = (pos: number) => pos + 1 + chance.below(doc.nodeAt(pos)!.content.size + 1);
  // The same paragraph or one of the next two; beyond the last one it is the first again.
  const last = places[places.indexOf(first) + chance.below(3)] ?? first;
  // In a single paragraph the second place may come before the first.
  const [from, to] = [placeIn(first), placeIn(last)].sort((a, b) => a - b) as [number, number];
  switch (chance.below(4)) {
    case 0:
      return TextSelection.create(doc, from, to);
    case 1:
      // Whole paragraphs.
      return TextSelection.create(doc, first + 1, last + 1 + doc.nodeAt(last)!.content.size);
    case 2:
      // From the beginning of one paragraph to that of another, which takes in the breaks but no
      // word of the last. In a single paragraph this is a cursor.
      return TextSelection.create(doc, first + 1, last + 1);
    default:
      return TextSelection.create(doc, from);
  }
}

const BEN = { revisionId: 5, author: "Ben" };
/**
 * The same change as `BEN`, in the form that paragraphs keep it, with `id` in place of
 * `revisionId`.
 */
const ofBen = { id: 5, author: "Ben" };
const item = { numPr: { numId: 2, ilvl: 0 } };
/**
 * The last three bring suggestions of another author: words within a paragraph, then a whole
 * paragraph added and one deleted.
 */
const BLOCKS: readonly Node[] = [
  p({ styleId: "Title", alignment: "center" }, "One two"),
  p({}, "three ", marked("four", { bold: {} }), " five"),
  p({}),
  p({}, "Yes"),
  p(item, "item"),
  p(item, "other item"),
  p({}, "six", marked("12", { footnoteRef: { id: "12" } }), " seven"),
  p({}, "a", schema.node("tab"), "b", schema.node("hardBreak"), "c"),
  p({ sectionBreakType: "nextPage", alignment: "both" }, "end"),
  drawnTable("in cells / on rows"),
  p({}, "eight ", marked("new ", { insertion: BEN }), marked("old ", { deletion: BEN }), "nine"),
  p({ markChange: { type: "insertion", info: ofBen } }, marked("added", { insertion: BEN })),
  p({ markChange: { type: "deletion", info: ofBen } }, marked("gone", { deletion: BEN })),
];

function randomText(chance: Chance): Node {
  // Up to four blocks, where the same one may come more than once. The paragraph added behind them
  // means that the document is never empty.
  const blocks = Array.from({ length: chance.below(5) }, () => chance.pick(BLOCKS));
  // A paragraph that is deleted before a table has nothing to go on with.
  const isKept = (node: Node, index: number) =>
    node.attrs.markChange?.type !== "deletion" || blocks[index + 1]?.type.name !== "table";
  const last = p({}, chance.pick(["", "The end."]));
  return schema.node("doc", null, [...blocks.filter(isKept), last]);
}

function openView(externalPlugins: readonly Plugin[]): EditorView {
  // Begins without a document, as `playSeries` puts in the text later and keeps the plugins of
  // this first state. The suggestion plugin stands ahead of the editor's own.
  const session = new EditingSession({
    document: null,
    externalPlugins: [...externalPlugins, ...singletonManager.getPlugins()],
  });
  const host = document.body.appendChild(document.createElement("div"));
  host.className = "paged-editor__hidden-pm";
  session.createView(host);
  onTestFinished(() => {
    session.destroyView();
    host.remove();
  });
  return session.getView()!;
}

/** Chance, which is the same for the same seed. */
class Chance {
  private seed: number;

  constructor(series: number) {
    // The shift makes the product a whole number that is not negative, as `below` needs it.
    this.seed = Math.imul(series, 0x9e3779b1) >>> 1;
  }

  /**
   * From 0 to `limit` - 1, because the seed stays below the number it is divided by. The product
   * stays far under 2^53 and so is exact. Each call moves the seed on: one draw more or less
   * changes all that follows in a series.
   */
  below(limit: number): number {
    this.seed = (this.seed * 48271 + 11) % 2147483647;
    return Math.floor((this.seed / 2147483647) * limit);
  }

  /**
   * An empty list gives undefined, whatever the type says; `randomSelection` relies on that.
   */
  pick = <Item>(items: readonly Item[]): Item => items[this.below(items.length)]!;
}
