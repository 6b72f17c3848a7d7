/*
 * Boils the selection down to a small plain object and keeps it as plugin state, where it can be
 * read by key. A transaction that sets the selection or changes the document has the object built
 * anew from the resulting state. The observer is reached by two ways: by a timer from `apply` when
 * the content of the context differs, and directly from the view's update.
 */
import type { Mark } from "prosemirror-model";
import { type EditorState, Plugin, PluginKey } from "prosemirror-state";
import type { TextFormatting } from "../../../model/formatting";
import type { MarkName } from "../base/editorSchema";
import { createExtension } from "../base/extension";
import { markAttrs } from "../base/markAttrs";
import type { ParagraphAttrs } from "../base/nodeAttrs";
import { cursorParagraphAttrs } from "../base/selectedParagraphs";
import { marksToFormatting } from "../marks/defaultTextFormatting";
import { BULLET_LIST } from "../paragraphs/listItems";

/** What there is to know about the selection, in short. */
export interface SelectionContext {
  hasSelection: boolean;
  /**
   * Counted in top-level blocks: a selection with both ends in one table gives false.
   */
  isMultiParagraph: boolean;
  /** Of the next typed text; empty while text is selected. */
  textFormatting: TextFormatting;
  paragraphFormatting: Partial<ParagraphAttrs>;
  /** Indexes among the top-level blocks of the document. */
  startParagraphIndex: number;
  endParagraphIndex: number;
  /**
   * A numId of 0 counts as no list, just as a missing one does.
   */
  inList: boolean;
  /**
   * Left out altogether when there is no list.
   */
  listType?: "bullet" | "numbered";
  listLevel?: number;
  activeCommentIds: readonly number[];
  inInsertion: boolean;
  inDeletion: boolean;
}

type SelectionObserver = (context: SelectionContext) => void;

export interface SelectionTrackerOptions {
  onSelectionChange?: SelectionObserver;
}

export const SelectionTrackerExtension = createExtension<SelectionTrackerOptions>({
  name: "selectionTracker",
  onSchemaReady: (_context, { onSelectionChange }) => ({
    plugins: [createSelectionTrackerPlugin(onSelectionChange)],
    commands: { extractSelectionContext: () => () => true },
  }),
});

export const selectionTrackerKey = new PluginKey<SelectionContext>("selectionTracker");

/** The observer hears of every update of the view, and once more when the context is another. */
export const createSelectionTrackerPlugin = (observer?: SelectionObserver) =>
  new Plugin<SelectionContext>({
    key: selectionTrackerKey,
    state: {
      init: (_config, state) => extractSelectionContext(state),
      apply(tr, context, _before, state) {
        // Handing back the same object lets readers see by identity that nothing was computed
        // anew.
        if (!tr.selectionSet && !tr.docChanged) return context;
        const next = extractSelectionContext(state);
        // Put off by a timer, since the new state is still being built here and the view does not
        // have it yet.
        if (observer && !contextsEqual(context, next)) setTimeout(() => observer(next));
        return next;
      },
    },
    view: () => ({
      update({ state }, before) {
        // Updates that leave both document and selection as they were, such as a mere change of
        // metadata, are not passed on.
        const isSame = state.doc === before.doc && state.selection.eq(before.selection);
        const context = selectionTrackerKey.getState(state);
        if (observer && context && !isSame) observer(context);
      },
    }),
  });

/** Runs at every change of the selection: looks at the paragraph around its start only. */
export function extractSelectionContext(state: EditorState): SelectionContext {
  const { doc, selection } = state;
  const marks = nextMarks(state);
  const attrs = cursorParagraphAttrs(state);
  // The fallback covers both a selection without paragraph attributes and a paragraph without
  // numPr.
  const { numId, ilvl } = attrs?.numPr ?? {};
  // A position behind the last block has an index equal to the number of blocks: with 3 blocks, 3
  // becomes 2.
  const blockIndex = ($pos: typeof selection.$from) => Math.min($pos.index(0), doc.childCount - 1);
  const startParagraphIndex = blockIndex(selection.$from);
  const endParagraphIndex = blockIndex(selection.$to);
  const hasMark = (name: MarkName) => marks.some(({ type }) => type.name === name);
  return {
    hasSelection: !selection.empty,
    isMultiParagraph: startParagraphIndex !== endParagraphIndex,
    textFormatting: extractTextFormatting(state),
    paragraphFormatting: attrs ? shownAttrs(attrs) : {},
    startParagraphIndex,
    endParagraphIndex,
    inList: Boolean(numId),
    ...(numId && { listType: numId === BULLET_LIST ? "bullet" : "numbered" }),
    ...(ilvl !== undefined && { listLevel: ilvl }),
    activeCommentIds: marks.flatMap((mark) =>
      mark.type.name === "comment" ? markAttrs<"comment">(mark).commentId : [],
    ),
    inInsertion: hasMark("insertion"),
    inDeletion: hasMark("deletion"),
  };
}

export const extractTextFormatting = (state: EditorState) => marksToFormatting(nextMarks(state));

/**
 * Stored marks win even when the list is empty, which is how a format switched off before typing
 * shows. Without them, selected text yields no marks, and so no comment ids, insertion or deletion
 * either.
 */
const nextMarks = ({ storedMarks, selection }: EditorState): readonly Mark[] =>
  storedMarks ?? (selection.empty ? selection.$from.marks() : []);

const SHOWN_ATTRS = [
  "alignment",
  "lineSpacing",
  "indentLeft",
  "indentRight",
  "indentFirstLine",
  "hangingIndent",
  "tabs",
  "numPr",
] as const satisfies readonly (keyof ParagraphAttrs)[];

function shownAttrs(attrs: ParagraphAttrs): Partial<ParagraphAttrs> {
  // Values of null, 0 or false are dropped, so an indent of 0 looks the same as none.
  const shown = SHOWN_ATTRS.filter((name) => attrs[name]).map((name) => [name, attrs[name]]);
  const { lineSpacing, lineSpacingRule } = attrs;
  // The rule means something just together with a spacing: 300 without a rule gives lineSpacing
  // 300 and lineSpacingRule null, while no spacing gives neither.
  return { ...Object.fromEntries(shown), ...(lineSpacing && { lineSpacingRule }) };
}

/**
 * Compares by content, as each context is a new object with new arrays. This relies on the keys
 * standing in the same order, which holds for contexts from `extractSelectionContext`.
 */
export const contextsEqual = (a: SelectionContext, b: SelectionContext) =>
  JSON.stringify(a) === JSON.stringify(b);
