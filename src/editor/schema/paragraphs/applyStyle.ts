import type { ParagraphFormatting, TextFormatting } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import type { EditorSchema, MarkName } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { formatSelectedParagraphs, setParagraphAttrs } from "../base/selectedParagraphs";
import { defaultFormattingToMarks } from "../marks/defaultTextFormatting";
import { OUT_OF_LIST } from "./listItems";

/** What a paragraph style gives with all that it inherits. */
type StyleFormatting = Readonly<{
  paragraphFormatting?: ParagraphFormatting;
  runFormatting?: TextFormatting;
}>;

/**
 * These marks go when a paragraph gets a style, also where the author has set them. Of the others only
 * those go that the old style gave: a raised letter stays raised.
 */
const STYLE_MARKS = [
  "bold",
  "italic",
  "fontSize",
  "fontFamily",
  "textColor",
  "underline",
  "strike",
] as const satisfies readonly MarkName[];

/** Without `resolvedAttrs` the command only names the style and leaves the look as it is. */
export const makeApplyStyle =
  (schema: EditorSchema) =>
  (styleId: string, resolvedAttrs?: StyleFormatting): EditorCommand =>
  (state, dispatch) => {
    if (!dispatch) return true;
    const { tr } = state;
    const { paragraphFormatting, runFormatting = {} } = resolvedAttrs ?? {};
    const types = STYLE_MARKS.map((name) => schema.marks[name]);
    const marks = defaultFormattingToMarks(runFormatting, schema);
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
      const start = pos + 1;
      const end = start + paragraph.content.size;
      const given = defaultFormattingToMarks(attrs.defaultTextFormatting ?? {}, schema);
      for (const mark of [...types, ...given]) part.removeMark(start, end, mark);
      for (const mark of marks) part.addMark(start, end, mark);
    });
    if (!resolvedAttrs) tr.setStoredMarks(state.storedMarks);
    else if (marks.length > 0) tr.setStoredMarks(marks);
    dispatch(tr.scrollIntoView());
    return true;
  };

/** What a style decides of a paragraph, beside `hangingIndent`. */
export const STYLE_ATTRS = [
  "alignment",
  "spaceBefore",
  "spaceAfter",
  "lineSpacing",
  "lineSpacingRule",
  "indentLeft",
  "indentRight",
  "indentFirstLine",
  "numPr",
  "borders",
  "shading",
  "tabs",
  "pageBreakBefore",
  "keepNext",
  "keepLines",
  "contextualSpacing",
  "outlineLevel",
] as const satisfies readonly (keyof ParagraphFormatting & keyof ParagraphAttrs)[];

type StyleAttr = (typeof STYLE_ATTRS)[number];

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
  const numPr = listOfStyle ?? (isOwn("numPr") ? attrs.numPr : null);
  const isNewList = !formattingEquals(numPr, attrs.numPr);
  const losesIndents = isNewList && attrs.numPr !== null;
  const changed = STYLE_ATTRS.filter(
    (name) => style[name] !== undefined || !isOwn(name) || (losesIndents && LIST_INDENTS.has(name)),
  );
  return {
    ...Object.fromEntries(changed.map((name) => [name, style[name] ?? null])),
    ...(changed.includes("indentFirstLine") && { hangingIndent: style.hangingIndent ?? false }),
    ...(isNewList && OUT_OF_LIST),
    numPr,
    _styleFormatting: style,
  };
}

const LIST_INDENTS: ReadonlySet<StyleAttr> = new Set(["indentLeft", "indentFirstLine"]);
