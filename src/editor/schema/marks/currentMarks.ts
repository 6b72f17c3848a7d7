import type { Mark, Node, ResolvedPos } from "prosemirror-model";
import { type EditorState, NodeSelection } from "prosemirror-state";
import type { MarkName } from "../base/editorSchema";
import { cursorParagraphAttrs, selectionStart } from "../base/selectedParagraphs";
import { defaultFormattingToMarks } from "./defaultTextFormatting";

/** How text typed at the selection's start looks. */
export const currentMarks = (state: EditorState): readonly Mark[] =>
  state.storedMarks ?? rememberedMarks(state) ?? marksOfText(selectionStart(state));

/** How the selected text begins to look or, at a cursor and beside a picture, the text that is typed there. */
export const shownMarks = (state: EditorState): readonly Mark[] =>
  state.selection instanceof NodeSelection ? currentMarks(state) : replacingMarks(state);

/** How text looks that takes the place of the selection: like what was selected, if that has a look. */
export function replacingMarks(state: EditorState): readonly Mark[] {
  const { empty, $to } = state.selection;
  const $start = selectionStart(state);
  const startsWithLook = !empty && $start.nodeAfter && hasLook($start.nodeAfter);
  const marks = startsWithLook ? $start.marksAcross($to) : null;
  return marks?.filter(isForNewText) ?? currentMarks(state);
}

/** What is written into deleted text is not deleted. */
const isForNewText = ({ type }: Mark) => type.name !== "deletion";

/** What a paragraph without text remembers of the look that it has; null where there is text to go by. */
function rememberedMarks(state: EditorState): readonly Mark[] | null {
  const isEmpty = !selectionStart(state).parent.children.some(hasLook);
  const formatting = isEmpty && cursorParagraphAttrs(state)?.defaultTextFormatting;
  return formatting ? defaultFormattingToMarks(formatting, state.schema) : null;
}

/** A picture or a tab says nothing about the text at its side. */
const hasLook = ({ isText, marks }: Node) => isText || marks.length > 0;

/** How a reference shows that it is one. */
const REFERENCE_LOOKS = new Map<string, readonly MarkName[]>([
  ["footnoteRef", ["superscript"]],
  ["hyperlink", ["underline", "textColor"]],
]);

/** Text beside a reference is no part of it, and does not look like it either. */
function marksOfText($pos: ResolvedPos): readonly Mark[] {
  const { children } = $pos.parent;
  const index = $pos.index();
  const before = children.slice(0, $pos.textOffset > 0 ? index + 1 : index).findLast(hasLook);
  const after = children.slice(index).find(hasLook);
  const marks = (before ?? after)?.marks ?? [];
  const others = before && after ? after.marks : [];
  const ended = marks.filter((mark) => mark.type.spec.inclusive === false && !mark.isInSet(others));
  const looks: readonly string[] = ended.flatMap(
    ({ type }) => REFERENCE_LOOKS.get(type.name) ?? [],
  );
  return marks.filter(
    (mark) => isForNewText(mark) && !ended.includes(mark) && !looks.includes(mark.type.name),
  );
}
