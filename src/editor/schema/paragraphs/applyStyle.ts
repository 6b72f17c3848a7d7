/*
 * Builds the command that gives the selected paragraphs a style. In each paragraph it first
 * changes the attributes, then exchanges the old style's marks for the new one's on each inline
 * leaf, and last does the same for the marks of the text typed next. `_styleFormatting` records
 * what the style gave, and comparing with it tells a paragraph's own values from inherited ones.
 * It is therefore renewed with each full change of style.
 */
import type { Mark, Node } from "prosemirror-model";
import type { Transform } from "prosemirror-transform";
import type { ParagraphFormatting, TextFormatting } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import type { EditorSchema } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import {
  cursorParagraphAttrs,
  formatSelectedParagraphs,
  setParagraphAttrs,
} from "../base/selectedParagraphs";
import { STYLE_ATTRS, type StyleAttr } from "../base/styleAttrs";
import { currentMarks } from "../marks/currentMarks";
import { defaultFormattingToMarks } from "../marks/defaultTextFormatting";
import { marksOfStyle, restyleMarks } from "../marks/styleMarks";
import { isListItem, OUT_OF_LIST } from "./listItems";

/** What a paragraph style gives with all that it inherits. */
type StyleFormatting = Readonly<{
  paragraphFormatting?: ParagraphFormatting;
  runFormatting?: TextFormatting;
}>;

/** Without `resolvedAttrs` the command only names the style and leaves the look as it is. */
export const makeApplyStyle =
  (schema: EditorSchema) =>
  (styleId: string, resolvedAttrs?: StyleFormatting): EditorCommand =>
  (state, dispatch) => {
    if (!dispatch) return true;
    const { tr } = state;
    const { paragraphFormatting, runFormatting = {} } = resolvedAttrs ?? {};
    const after = defaultFormattingToMarks(runFormatting, schema);
    // The parameter is the old style's id and hides the new one of the same name.
    const changeFrom = (styleId: string | null) => ({
      before: marksOfStyle(state, styleId),
      after,
    });
    formatSelectedParagraphs(tr, (part, paragraph, pos) => {
      if (!resolvedAttrs) {
        setParagraphAttrs(part, pos, { styleId });
        return;
      }
      const attrs = paragraphAttrs(paragraph);
      setParagraphAttrs(part, pos, {
        styleId,
        ...restyledAttrs(attrs, paragraphFormatting),
        defaultTextFormatting: resolvedAttrs.runFormatting ?? null,
      });
      // `paragraph` is still the node from before the change, so its attributes name the old
      // style.
      const change = changeFrom(attrs.styleId);
      paragraph.descendants((leaf, offset) => {
        if (leaf.isInline && leaf.isLeaf) {
          // `pos` is before the paragraph and `offset` counts from its content, hence the 1 for
          // its opening: with `pos` 10 and `offset` 3 the leaf is at 14. Attributes and marks
          // change no sizes, so the places hold throughout.
          setMarks(part, pos + 1 + offset, leaf, restyleMarks(leaf.marks, change));
        }
      });
    });
    const change = changeFrom(cursorParagraphAttrs(state)?.styleId ?? null);
    // Must follow the other changes, since each step clears the stored marks of a transaction.
    // That is also why the old ones are set again when only the name changes.
    tr.setStoredMarks(
      resolvedAttrs ? restyleMarks(currentMarks(state), change) : state.storedMarks,
    );
    dispatch(tr.scrollIntoView());
    return true;
  };

function setMarks(
  part: Transform,
  pos: number,
  { marks, nodeSize }: Node,
  wanted: readonly Mark[],
) {
  const end = pos + nodeSize;
  // Marks count as equal only with equal attributes, so a mark whose value changes is removed and
  // added anew.
  for (const mark of marks) if (!mark.isInSet(wanted)) part.removeMark(pos, end, mark);
  for (const mark of wanted) if (!mark.isInSet(marks)) part.addMark(pos, end, mark);
}

/**
 * Where the new style says nothing, the paragraph keeps what is its own. What its old style gave it
 * goes with that style, and the indents of a list with the list.
 */
function restyledAttrs(
  attrs: ParagraphAttrs,
  style: ParagraphFormatting = {},
): Partial<ParagraphAttrs> {
  const isOwn = (name: StyleAttr) => !formattingEquals(attrs[name], attrs._styleFormatting?.[name]);
  // Number 0 stands for no list.
  const listOfStyle = style.numPr?.numId === 0 ? undefined : style.numPr;
  // The list of the new style comes first, then one that the paragraph has of its own. A list from
  // the old style goes.
  const numPr = listOfStyle ?? (isOwn("numPr") ? attrs.numPr : null);
  const isNewList = !formattingEquals(numPr, attrs.numPr);
  const losesIndents = isNewList && attrs.numPr !== null;
  const keepsIndents = !isNewList && !listOfStyle && isListItem(attrs);
  // For the list indents of an item that stays in its own list the answer is false, so they remain
  // even if the style has others. If the list goes or changes they are reset. Elsewhere a value of
  // the new style wins over the paragraph's own.
  const changed = STYLE_ATTRS.filter((name) => {
    if (name === "hangingIndent") return false; // goes with the indent of the first line
    return LIST_INDENTS.has(name) && (losesIndents || keepsIndents)
      ? losesIndents
      : style[name] !== undefined || !isOwn(name);
  });
  // `numPr` must come after `OUT_OF_LIST` and the changed names, which may both set it.
  return {
    ...Object.fromEntries(changed.map((name) => [name, style[name] ?? null])),
    ...(changed.includes("indentFirstLine") && { hangingIndent: style.hangingIndent ?? false }),
    ...(isNewList && OUT_OF_LIST),
    numPr,
    _styleFormatting: style,
  };
}

const LIST_INDENTS: ReadonlySet<StyleAttr> = new Set(["indentLeft", "indentFirstLine"]);
