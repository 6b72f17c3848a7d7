import type { ParagraphFormatting, TextFormatting } from "../../model/formatting";
import { defaultFormattingToMarks } from "./defaultTextFormatting";
import type { EditorSchema, MarkName } from "./editorSchema";
import type { EditorCommand } from "./extension";
import type { ParagraphAttrs } from "./nodeAttrs";
import { formatSelectedParagraphs, setParagraphAttrs } from "./selectedParagraphs";

/** What a paragraph style gives with all that it inherits. */
type StyleFormatting = Readonly<{
  paragraphFormatting?: ParagraphFormatting;
  runFormatting?: TextFormatting;
}>;

/** What a style decides of the text. All other marks stay when a paragraph gets a style. */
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
    const { paragraphFormatting = {}, runFormatting = {} } = resolvedAttrs ?? {};
    const types = STYLE_MARKS.map((name) => schema.marks[name]);
    const marks = defaultFormattingToMarks(runFormatting, schema).filter(({ type }) =>
      types.includes(type),
    );
    formatSelectedParagraphs(tr, (part, paragraph, pos) => {
      setParagraphAttrs(part, pos, { styleId, ...givenAttrs(paragraphFormatting) });
      if (!resolvedAttrs) return;
      setParagraphAttrs(part, pos, { defaultTextFormatting: resolvedAttrs.runFormatting ?? null });
      const start = pos + 1;
      const end = start + paragraph.content.size;
      for (const type of types) part.removeMark(start, end, type);
      for (const mark of marks) part.addMark(start, end, mark);
    });
    if (!resolvedAttrs) tr.setStoredMarks(state.storedMarks);
    else if (marks.length > 0) tr.setStoredMarks(marks);
    dispatch(tr.scrollIntoView());
    return true;
  };

/** What an applied style decides of a paragraph, beside `hangingIndent`. */
export const STYLE_ATTRS = [
  "alignment",
  "spaceBefore",
  "spaceAfter",
  "lineSpacing",
  "lineSpacingRule",
  "indentLeft",
  "indentRight",
  "indentFirstLine",
] as const satisfies readonly (keyof ParagraphFormatting & keyof ParagraphAttrs)[];

/** A paragraph keeps its own value wherever the style has none. */
function givenAttrs(formatting: ParagraphFormatting): Partial<ParagraphAttrs> {
  const given = STYLE_ATTRS.filter((name) => formatting[name] !== undefined);
  return {
    ...Object.fromEntries(given.map((name) => [name, formatting[name]])),
    ...(given.includes("indentFirstLine") && { hangingIndent: formatting.hangingIndent ?? false }),
  };
}
