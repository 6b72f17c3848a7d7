import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import type { TextRange } from "../../overlays/text/textChange";
import { readText } from "./Passage";

/** The passage that the helper works on. */
export interface AiAssistTarget extends TextRange {
  /** As it was when it was chosen. */
  text: string;
  bookId: string;
}

/** Positions on each side of the target from which the service gets to know the text around it. */
const CONTEXT_CHARS = 1500;

export function captureTarget(
  { state: { doc } }: EditorView,
  bookId: string,
  from: number,
  to: number,
): AiAssistTarget {
  const start = Math.min(Math.max(from, 0), doc.content.size);
  const range = { from: start, to: Math.min(Math.max(to, start), doc.content.size) };
  return { ...range, text: readText(doc, range), bookId };
}

/** The content of the paragraph with the caret; null when it is shorter than `minChars`. */
export function caretParagraphRange({ state }: EditorView, minChars = 10): TextRange | null {
  const { $from } = state.selection;
  const range = { from: $from.start(), to: $from.end() };
  return $from.parent.isTextblock && range.to - range.from >= minChars ? range : null;
}

/** Whether the text is still the one that was chosen. */
export const isTargetIntact = ({ state }: EditorView, target: AiAssistTarget): boolean =>
  isInside(state.doc, target) && readText(state.doc, target) === target.text;

export const isInside = ({ content }: Node, { from, to }: TextRange): boolean =>
  from <= to && to <= content.size;

/** The whole paragraphs near the target. */
export function readContext(
  { state: { doc } }: EditorView,
  { from, to }: TextRange,
): { contextBefore?: string; contextAfter?: string } {
  const start = Math.max(0, from - CONTEXT_CHARS);
  const end = Math.min(doc.content.size, to + CONTEXT_CHARS);
  const before = readText(doc, { from: start, to: from }).replace(/^[^\n]*\n/, "");
  const after = readText(doc, { from: to, to: end }).replace(/(?!^)\n[^\n]*$/, "");
  return {
    contextBefore: before.trim() || undefined,
    contextAfter: after.trim() || undefined,
  };
}
