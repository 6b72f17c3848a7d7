import type { Mark } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import type { MarkName } from "../base/editorSchema";
import { attrsOfStyle } from "../base/paragraphStyles";
import { defaultFormattingToMarks } from "./defaultTextFormatting";

/** The marks that text has from a paragraph style alone. */
export const marksOfStyle = (state: EditorState, styleId: string | null): readonly Mark[] =>
  defaultFormattingToMarks(attrsOfStyle(state, styleId).defaultTextFormatting ?? {}, state.schema);

/**
 * How text looks when its paragraph gets another style: what the old one gave it goes, and what the
 * author did stays, also an upright word among slanted ones and a bold one in a bold heading.
 */
export function restyleMarks(
  marks: readonly Mark[],
  { before, after }: Readonly<{ before: readonly Mark[]; after: readonly Mark[] }>,
): readonly Mark[] {
  const hasTypeOf = (list: readonly Mark[], { type }: Mark) => Boolean(type.isInSet(list));
  const isOff = (mark: Mark) =>
    EMPHASIS.has(mark.type.name) && hasTypeOf(before, mark) && !hasTypeOf(marks, mark);
  const own = marks.filter((mark) => !mark.isInSet(before));
  const look = after
    .filter((mark) => !isOff(mark))
    .reduce<readonly Mark[]>((all, mark) => mark.addToSet(all), own);
  return withOwnEmphasis(look, (mark) => hasTypeOf(own, mark) && hasTypeOf(after, mark));
}

/** Tells text that is bold or slanted by itself from what is so by the same style alone. */
export const withOwnEmphasis = (
  marks: readonly Mark[],
  isOwn: (mark: Mark) => boolean,
): readonly Mark[] =>
  marks.map((mark) =>
    EMPHASIS.has(mark.type.name) ? mark.type.create(isOwn(mark) ? { isOwn: true } : null) : mark,
  );

const EMPHASIS: ReadonlySet<string> = new Set<MarkName>(["bold", "italic"]);
