import { findDifference } from "../../../layout/flow/findDifference";
import type { BlockContent, Document } from "../../../model/document";
import { isCommentRangeMarker, type Paragraph } from "../../../model/paragraph";
import { remember } from "../../../model/remember";

/**
 * Whether two versions of a document say the same in the same form. Comments come and go without being
 * steps to undo, and cut the text into other runs.
 */
export function hasSameWords(a: Document, b: Document): boolean {
  const blocks = b.package.document.content;
  return (
    a.package.document.content.length === blocks.length &&
    a.package.document.content.every((block, index) => {
      const other = blocks[index];
      return block === other || (other && saysTheSame(block, other));
    })
  );
}

/** A paragraph can be as long as a book: what stands in both, before and behind a change, says the same. */
function saysTheSame(a: BlockContent, b: BlockContent): boolean {
  if (a.type !== "paragraph" || b.type !== "paragraph" || a.content.length < MANY_ITEMS) {
    return writeWords(a) === writeWords(b);
  }
  const { start, end, endBefore } = findDifference(a.content, b.content);
  const [ofA, ofB] = [a.content.slice(start, end), b.content.slice(start, endBefore)];
  return writeWords({ ...a, content: ofA }) === writeWords({ ...b, content: ofB });
}

const MANY_ITEMS = 1000;

const writeWords = remember((block: BlockContent) =>
  JSON.stringify(block, (_field, value) => (isParagraph(value) ? joinRuns(value) : value)),
);

const isParagraph = (value: unknown): value is Paragraph =>
  typeof value === "object" && value !== null && "type" in value && value.type === "paragraph";

/** The paragraph's own fields, and then its content, where text of one look is in one piece. */
function joinRuns({ type, content, ...own }: Paragraph): readonly unknown[] {
  const pieces: { look: string; text: string }[] = [];
  for (const item of content) {
    if (isCommentRangeMarker(item)) continue;
    const { content: parts, ...run } = item.type === "run" ? item : { content: [item] };
    const look = JSON.stringify(run);
    for (const part of parts) {
      const last = pieces.at(-1);
      const text = part.type === "text" ? part.text : JSON.stringify(part);
      if (last?.look === look) last.text += text;
      else pieces.push({ look, text });
    }
  }
  return [own, pieces];
}
