import { type Node, Slice } from "prosemirror-model";
import { type EditorState, Selection, TextSelection, type Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { paragraphAttrs } from "../base/nodeAttrs";
import { lineAround } from "../paragraphs/lineAround";
import { splitParagraph } from "../paragraphs/splitParagraph";
import { selectsRows, takeRowsOut } from "../tables/wholeRows";
import { cellsAsParagraphs } from "./cellsAsParagraphs";
import { withoutDeleted } from "./withoutDeleted";

// Who selects a paragraph from its start to its end means the paragraph, with its style and its place
// on the page, and not only its words.

type Range = Readonly<{ from: number; to: number }>;

/** Where the paragraphs stand of which all is selected; null when there is one with only a part of it. */
function wholeParagraphs(selection: Selection): Range | null {
  const { $from, $to, empty } = selection;
  const isText = selection instanceof TextSelection && !empty;
  const areSiblings = $from.depth === $to.depth && $from.start(-1) === $to.start(-1);
  if (!isText || !areSiblings || $from.parent.type.name !== "paragraph") return null;
  const first = lineAround($from);
  const last = lineAround($to);
  if (first.hasTextBefore) return null;
  // The selection goes up to the next paragraph, and that one stays, even if it is empty.
  if (!last.hasTextBefore && last.from > first.from) return { from: first.from, to: last.from };
  return last.hasTextBehind ? null : { from: first.from, to: last.to };
}

export function copyWholeParagraphs(slice: Slice, { state }: EditorView): Slice {
  const whole = wholeParagraphs(state.selection);
  return withoutDeleted(whole ? copyParagraphs(state.doc, whole) : slice);
}

/** The end of a section does not go with its last paragraph. */
function copyParagraphs(doc: Node, { from, to }: Range): Slice {
  const { content } = doc.slice(from, to);
  const last = content.lastChild;
  if (!last || !endsSection(last)) return new Slice(content, 0, 0);
  const attrs = { ...last.attrs, sectionBreakType: null, sectionProperties: null };
  const copied = last.type.create(attrs, last.content);
  return new Slice(content.replaceChild(content.childCount - 1, copied), 0, 0);
}

/** Takes what is selected out of the text, for it to stand elsewhere. */
export function cutSelection(state: EditorState): Transaction {
  const { tr, selection } = state;
  if (selectsRows(selection)) {
    return takeRowsOut(state, selection).scrollIntoView().setMeta("uiEvent", "cut");
  }
  const whole = wholeParagraphs(selection);
  const { from, to } = selection;
  // Beside the selected words, deleted ones can stand that come back when their deletion is rejected.
  const isAll =
    whole &&
    !hasWords(tr.doc, whole.from, from) &&
    !hasWords(tr.doc, Math.min(to, whole.to), whole.to);
  if (!isAll || !canLeave(tr.doc, whole)) tr.deleteSelection();
  else tr.delete(whole.from, whole.to).setSelection(Selection.near(tr.doc.resolve(whole.from)));
  return tr.scrollIntoView().setMeta("uiEvent", "cut");
}

/** Deleted ones count. */
function hasWords(doc: Node, from: number, to: number): boolean {
  let found = false;
  doc.nodesBetween(from, to, (node) => {
    found ||= node.isInline;
  });
  return found;
}

/** The last paragraph of a section ends it, and a cell always has one. */
function canLeave(doc: Node, { from, to }: Range): boolean {
  const $from = doc.resolve(from);
  const $to = doc.resolve(to);
  return !endsSection($to.nodeBefore) && $from.parent.canReplace($from.index(), $to.index());
}

const endsSection = (node: Node | null) =>
  node?.type.name === "paragraph" && paragraphAttrs(node).sectionBreakType !== null;

/** The toolkit would leave an empty paragraph, or an empty row. */
export function handleCut(view: EditorView, event: ClipboardEvent): boolean {
  const { state, dispatch } = view;
  const isWhole = selectsRows(state.selection) || wholeParagraphs(state.selection);
  if (!view.editable || !event.clipboardData || !isWhole) return false;
  const { dom, text } = view.serializeForClipboard(state.selection.content());
  event.preventDefault();
  event.clipboardData.setData("text/html", dom.innerHTML);
  event.clipboardData.setData("text/plain", text);
  dispatch(cutSelection(state));
  return true;
}

/** They stay paragraphs of their own, but for a single one in the midst of a text: that joins it. */
export function pasteWholeParagraphs({ state, dispatch }: EditorView, slice: Slice): boolean {
  const { content, openStart, openEnd } = cellsAsParagraphs(slice, state);
  const hasOneText = content.childCount === 1 && Boolean(content.firstChild?.childCount);
  const isWhole = openStart + openEnd === 0 && content.firstChild?.type.name === "paragraph";
  if (!isWhole || !(state.selection instanceof TextSelection)) return false;
  const tr = state.tr.deleteSelection();
  const { $from } = tr.selection;
  if ($from.parent.type.name !== "paragraph") return false;
  const { from, to, hasTextBefore, hasTextBehind } = lineAround($from);
  if (hasOneText && hasTextBefore && hasTextBehind) {
    tr.replaceSelection(new Slice(content, 1, 1));
  } else {
    // An empty line comes to the one that is there.
    const hasContent = content.content.some(({ childCount }) => childCount > 0);
    const isEmpty = !hasTextBefore && !hasTextBehind;
    // What comes to the last line of a section stays in that.
    const isLast = endsSection(tr.doc.resolve(to).nodeBefore);
    const isFree = hasContent && isEmpty && !isLast && !hasWords(tr.doc, from, to);
    let start = !hasTextBefore && (hasTextBehind || isFree || isLast) ? from : to;
    if (hasTextBefore && hasTextBehind) start = splitParagraph(tr, $from.pos);
    tr.replaceWith(start, isFree ? to : start, content);
    tr.setSelection(Selection.near(tr.doc.resolve(start + content.size), -1));
  }
  dispatch(tr.scrollIntoView().setMeta("paste", true).setMeta("uiEvent", "paste"));
  return true;
}
