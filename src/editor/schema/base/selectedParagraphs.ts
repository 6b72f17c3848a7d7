import type { Node, ResolvedPos } from "prosemirror-model";
import { AllSelection, type EditorState, Selection, type Transaction } from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import type { Transform } from "prosemirror-transform";
import { changeBlocks } from "./changeBlocks";
import type { EditorCommand } from "./extension";
import { type ParagraphAttrs, paragraphAttrs } from "./nodeAttrs";

/** Sets attributes on every paragraph that the selection touches, at any depth. */
export const changeSelectedParagraphs =
  (change: (attrs: ParagraphAttrs) => Partial<ParagraphAttrs>): EditorCommand =>
  (state, dispatch) => {
    if (dispatch) {
      const { tr } = state;
      formatSelectedParagraphs(tr, (part, paragraph, pos) =>
        setParagraphAttrs(part, pos, change(paragraphAttrs(paragraph))),
      );
      dispatch(tr.setStoredMarks(state.storedMarks).scrollIntoView());
    }
    return true;
  };

/** `format` finds the paragraph in `part` and must leave every position where it is. */
export function formatSelectedParagraphs(
  tr: Transaction,
  format: (part: Transform, paragraph: Node, pos: number) => void,
): void {
  for (const { $from, $to } of tr.selection.ranges) {
    changeBlocks(tr, $from.pos, $to.pos, (part, from, to) =>
      part.doc.nodesBetween(from, to, (node, pos) => {
        if (node.type.name !== "paragraph") return true;
        format(part, node, pos);
        return false;
      }),
    );
  }
}

/** Takes the position before the paragraph. One that has these attributes stays the same object. */
export function setParagraphAttrs(
  tr: Transform,
  pos: number,
  changes: Partial<ParagraphAttrs>,
): void {
  const attrs = tr.doc.nodeAt(pos)?.attrs;
  const isChange = Object.entries(changes).some(([name, value]) => attrs?.[name] !== value);
  if (isChange) tr.setNodeMarkup(pos, null, { ...attrs, ...changes });
}

/** Where the selection starts; when cells or everything are selected, where their text does. */
export function selectionStart({ selection }: EditorState): ResolvedPos {
  const isOfBlocks = selection instanceof AllSelection || selection instanceof CellSelection;
  return (isOfBlocks ? Selection.near(selection.$from) : selection).$from;
}

/** The attributes of the paragraph that holds the selection's start; null between blocks. */
export function cursorParagraphAttrs(state: EditorState): ParagraphAttrs | null {
  const { parent } = selectionStart(state);
  return parent.type.name === "paragraph" ? paragraphAttrs(parent) : null;
}

/** Changes that one paragraph only. The author goes on writing with the marks chosen before. */
export function changeCursorParagraph(
  state: EditorState,
  changes: Partial<ParagraphAttrs>,
): Transaction {
  const { tr } = state;
  setParagraphAttrs(tr, selectionStart(state).before(), changes);
  return tr.setStoredMarks(state.storedMarks);
}
