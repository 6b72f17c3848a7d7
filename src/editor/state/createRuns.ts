import type { Mark } from "prosemirror-model";
import type { TextFormatting } from "../../model/formatting";
import type { Paragraph, Run, RunContent } from "../../model/paragraph";
import { NO_BREAK_HYPHEN, SOFT_HYPHEN } from "./inlineToNodes";
import { switchedOff } from "./runFormatting";
import { marksToTextFormatting } from "./textMarks";

/** `inherited` is what the paragraph gives its runs; what the marks lack of it is switched off. */
export function createRunFromText(
  text: string,
  marks: readonly Mark[],
  inherited?: TextFormatting,
): Run {
  const formatting = { ...switchedOff(inherited), ...marksToTextFormatting(marks) };
  const content = text.split(HYPHENS).flatMap((piece) => textPart(piece) ?? []);
  return Object.keys(formatting).length > 0
    ? { type: "run", content, formatting }
    : { type: "run", content };
}

const HYPHENS = new RegExp(`([${NO_BREAK_HYPHEN}${SOFT_HYPHEN}])`);

function textPart(text: string): RunContent | undefined {
  if (text === NO_BREAK_HYPHEN) return { type: "noBreakHyphen" };
  if (text === SOFT_HYPHEN) return { type: "softHyphen" };
  return text ? { type: "text", text } : undefined;
}

export const createBreakRun = (): Run => ({
  type: "run",
  content: [{ type: "break", breakType: "textWrapping" }],
});

export const createTabRun = (): Run => ({ type: "run", content: [{ type: "tab" }] });

export const createPageBreakParagraph = (): Paragraph => ({
  type: "paragraph",
  content: [{ type: "run", content: [{ type: "break", breakType: "page" }] }],
});
