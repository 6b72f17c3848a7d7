/*
 * Commands that put paragraphs into lists, take them out, move them between levels and handle
 * Enter, Backspace and Tab. Those on a single item go through one wrapper, which declines when the
 * paragraph is no item or the change does not apply, so that another command can take the key. The
 * selection commands work out the change for each paragraph by itself.
 */
import type { Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { LIST_LEVELS } from "../../../model/numberingDefinitions";
import type { EditorCommand } from "../base/extension";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import {
  changeCursorParagraph,
  changeSelectedParagraphs,
  cursorParagraphAttrs,
} from "../base/selectedParagraphs";
import { replacingMarks } from "../marks/currentMarks";
import { startingMarks } from "../marks/startingMarks";
import { followingAttrs } from "./followingAttrs";
import {
  BULLET_LIST,
  isListItem,
  isMadeHere,
  joinList,
  leaveList,
  NUMBERED_LIST,
  OUT_OF_LIST,
  renewedMarker,
  WITHOUT_INDENT,
} from "./listItems";
import { paragraphDepth, splitParagraph } from "./splitParagraph";

/** The paragraph at the selection's start decides whether the selected ones join or leave the list. */
export const toggleList =
  (kind: number): EditorCommand =>
  (state, dispatch) => {
    const attrs = cursorParagraphAttrs(state);
    if (!attrs || !dispatch) return attrs !== null;
    const isBullet = kind === BULLET_LIST;
    // A list number equal to `kind` also counts, unless `listIsBullet` says the opposite: number 2
    // with null is a numbered list, with true it is not.
    const isOn =
      isMadeHere(attrs, isBullet) ||
      (attrs.numPr?.numId === kind && attrs.listIsBullet !== !isBullet);
    const numId = isBullet || isOn ? kind : findNumberedList(state);
    // Each paragraph keeps its level. The null `listMarker` is what lets `isMadeHere` recognise
    // the item later.
    const toggle = changeSelectedParagraphs((each) =>
      isOn
        ? leaveList(each)
        : {
            ...joinList(each),
            numPr: { numId, ilvl: each.numPr?.ilvl ?? 0 },
            listIsBullet: isBullet,
            listNumFmt: isBullet ? null : "decimal",
            listMarker: null,
          },
    );
    return toggle(state, dispatch);
  };

/** The numbered list beside the selection, which goes on here, or a new one, which begins with 1. */
function findNumberedList({ doc, selection }: EditorState): number {
  // Only lists made here count; a paragraph in a list from the file gives null.
  const { $from, $to } = selection;
  const idOf = (node: Node | null) => {
    const attrs = node?.type.name === "paragraph" ? paragraphAttrs(node) : null;
    return attrs && isMadeHere(attrs, false) ? (attrs.numPr?.numId ?? null) : null;
  };
  const [start, end] = [$from, $to].map(paragraphDepth);
  const before = start ? doc.resolve($from.before(start)).nodeBefore : null;
  const after = end ? doc.resolve($to.after(end)).nodeAfter : null;
  // The list before the selection wins over the one behind it.
  const beside = idOf(before) ?? idOf(after);
  if (beside !== null) return beside;
  // Starts one below the first number, so a document without such lists gets 2, and one with lists
  // 2 and 3 gets 4.
  let last = NUMBERED_LIST - 1;
  doc.descendants((node) => {
    last = Math.max(last, idOf(node) ?? 0);
    return !node.isTextblock;
  });
  return last + 1;
}

export const removeList = changeSelectedParagraphs((attrs) =>
  isListItem(attrs) ? leaveList(attrs) : {},
);

/** A command on the list item at the selection's start. `change` gives null where it does not apply. */
const itemCommand =
  (
    change: (attrs: ParagraphAttrs, state: EditorState) => Partial<ParagraphAttrs> | null,
  ): EditorCommand =>
  (state, dispatch) => {
    // The change is worked out even without `dispatch`, so a dry run gives the same answer as a
    // real one.
    const attrs = cursorParagraphAttrs(state);
    const changes = isListItem(attrs) ? change(attrs, state) : null;
    if (!changes) return false;
    dispatch?.(changeCursorParagraph(state, changes));
    return true;
  };

export const increaseListIndent = itemCommand((attrs) =>
  levelOf(attrs) < LIST_LEVELS - 1 ? atLevel(attrs, levelOf(attrs) + 1) : null,
);

/**
 * At the top level the item leaves the list, and its indents are cleared too.
 */
export const decreaseListIndent = itemCommand((attrs) =>
  levelOf(attrs) > 0 ? atLevel(attrs, levelOf(attrs) - 1) : { ...OUT_OF_LIST, ...WITHOUT_INDENT },
);

const levelOf = ({ numPr }: ParagraphAttrs) => numPr?.ilvl ?? 0;

/**
 * The old indents would hold the item at its former depth. Once they are null, an item of a list
 * made here shows those of its level: level 1 gives (1 + 1) * 720 = 1440.
 */
const atLevel = (attrs: ParagraphAttrs, ilvl: number): Partial<ParagraphAttrs> => ({
  numPr: { ...attrs.numPr, ilvl },
  ...renewedMarker(attrs),
  ...WITHOUT_INDENT,
});

/**
 * Only for a paragraph without any content; Enter in other items is left to `splitListItem`.
 */
export const exitListOnEmptyEnter = itemCommand((attrs, { selection }) =>
  selection.empty && selection.$from.parent.childCount === 0 ? leaveList(attrs) : null,
);

/**
 * At the very start of an item Backspace takes away the list and leaves the text.
 */
export const backspaceExitList = itemCommand((attrs, { selection }) =>
  selection.empty && selection.$from.parentOffset === 0 ? leaveList(attrs) : null,
);

/** Enter within an item: what stands behind the cursor becomes the next item. A title is none. */
export const splitListItem: EditorCommand = (state, dispatch) => {
  const { tr, selection } = state;
  if (!selection.empty || !isListItem(cursorParagraphAttrs(state))) return false;
  if (followingAttrs(state)) return false;
  if (dispatch) {
    splitParagraph(tr, selection.from);
    // The marks are set after the split, which would clear them, and are taken from the state
    // before it.
    dispatch(tr.setStoredMarks(startingMarks(state)).scrollIntoView());
  }
  return true;
};

export const insertTab: EditorCommand = (state, dispatch) => {
  const { tab } = state.schema.nodes;
  if (!tab) return false;
  const typed = tab.create(null, null, replacingMarks(state));
  // `false` keeps the marks given to the tab; otherwise those at the selection would replace them.
  dispatch?.(state.tr.replaceSelectionWith(typed, false).scrollIntoView());
  return true;
};
