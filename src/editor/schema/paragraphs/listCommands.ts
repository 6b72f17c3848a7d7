import type { EditorState } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";
import type { ParagraphAttrs } from "../base/nodeAttrs";
import {
  changeCursorParagraph,
  changeSelectedParagraphs,
  cursorParagraphAttrs,
} from "../base/selectedParagraphs";
import { startingMarks } from "../marks/startingMarks";
import {
  BULLET_LIST,
  isListItem,
  joinList,
  leaveList,
  OUT_OF_LIST,
  renewedMarker,
  WITHOUT_INDENT,
} from "./listItems";
import { splitParagraph } from "./splitParagraph";

const DEEPEST_LEVEL = 8;

/** The paragraph at the selection's start decides whether the selected ones join or leave the list. */
export const toggleList =
  (numId: number): EditorCommand =>
  (state, dispatch) => {
    const attrs = cursorParagraphAttrs(state);
    if (!attrs) return false;
    const toggle = changeSelectedParagraphs((each) =>
      attrs.numPr?.numId === numId
        ? leaveList(each)
        : {
            ...joinList(each),
            numPr: { numId, ilvl: each.numPr?.ilvl ?? 0 },
            listIsBullet: numId === BULLET_LIST,
            listNumFmt: numId === BULLET_LIST ? null : "decimal",
            listMarker: null,
          },
    );
    return toggle(state, dispatch);
  };

export const removeList = changeSelectedParagraphs((attrs) =>
  isListItem(attrs) ? leaveList(attrs) : {},
);

/** A command on the list item at the selection's start. `change` gives null where it does not apply. */
const itemCommand =
  (
    change: (attrs: ParagraphAttrs, state: EditorState) => Partial<ParagraphAttrs> | null,
  ): EditorCommand =>
  (state, dispatch) => {
    const attrs = cursorParagraphAttrs(state);
    const changes = isListItem(attrs) ? change(attrs, state) : null;
    if (!changes) return false;
    dispatch?.(changeCursorParagraph(state, changes));
    return true;
  };

export const increaseListIndent = itemCommand((attrs) =>
  levelOf(attrs) < DEEPEST_LEVEL ? atLevel(attrs, levelOf(attrs) + 1) : null,
);

export const decreaseListIndent = itemCommand((attrs) =>
  levelOf(attrs) > 0 ? atLevel(attrs, levelOf(attrs) - 1) : { ...OUT_OF_LIST, ...WITHOUT_INDENT },
);

const levelOf = ({ numPr }: ParagraphAttrs) => numPr?.ilvl ?? 0;

const atLevel = (attrs: ParagraphAttrs, ilvl: number): Partial<ParagraphAttrs> => ({
  numPr: { ...attrs.numPr, ilvl },
  ...renewedMarker(attrs),
  ...WITHOUT_INDENT,
});

export const exitListOnEmptyEnter = itemCommand((attrs, { selection }) =>
  selection.empty && selection.$from.parent.childCount === 0 ? leaveList(attrs) : null,
);

export const backspaceExitList = itemCommand((attrs, { selection }) =>
  selection.empty && selection.$from.parentOffset === 0 ? leaveList(attrs) : null,
);

/** Enter within an item: what stands behind the cursor becomes the next item. */
export const splitListItem: EditorCommand = (state, dispatch) => {
  const { tr, selection } = state;
  if (!selection.empty || !isListItem(cursorParagraphAttrs(state))) return false;
  if (dispatch) {
    splitParagraph(tr, selection.from);
    dispatch(tr.setStoredMarks(startingMarks(state)).scrollIntoView());
  }
  return true;
};

export const insertTab: EditorCommand = (state, dispatch) => {
  const { tab } = state.schema.nodes;
  if (!tab) return false;
  dispatch?.(state.tr.replaceSelectionWith(tab.create()).scrollIntoView());
  return true;
};
