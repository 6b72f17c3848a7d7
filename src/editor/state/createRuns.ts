/*
 * Builds runs from plain text, a line break or a tab. Text is cut at its special hyphens, and the
 * pieces become the parts of a single run, in their order.
 */
import type { Mark } from "prosemirror-model";
import { definedFields } from "../../model/definedFields";
import type { TextFormatting } from "../../model/formatting";
import type { Run, RunContent } from "../../model/paragraph";
import { NO_BREAK_HYPHEN, SOFT_HYPHEN } from "./inlineToNodes";
import { formattingOfMarks } from "./runFormatting";

/** `inherited` is what the paragraph gives its runs. */
export const createRunFromText = (
  text: string,
  marks: readonly Mark[],
  inherited?: TextFormatting,
): Run =>
  definedFields<Run>({
    type: "run",
    content: text.split(HYPHENS).flatMap((piece) => textPart(piece) ?? []),
    formatting: formattingOfMarks(marks, inherited),
  });

/**
 * The capturing group makes `split` return the hyphens too: "a", a soft hyphen and "b" come out as
 * three pieces.
 */
const HYPHENS = new RegExp(`([${NO_BREAK_HYPHEN}${SOFT_HYPHEN}])`);

function textPart(text: string): RunContent | undefined {
  if (text === NO_BREAK_HYPHEN) return { type: "noBreakHyphen" };
  if (text === SOFT_HYPHEN) return { type: "softHyphen" };
  // `split` yields an empty piece beside a hyphen at either end or next to another; it becomes no
  // part.
  return text ? { type: "text", text } : undefined;
}

export const createBreakRun = (): Run => ({
  type: "run",
  content: [{ type: "break", breakType: "textWrapping" }],
});

export const createTabRun = (): Run => ({ type: "run", content: [{ type: "tab" }] });
