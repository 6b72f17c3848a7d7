import type { Node } from "prosemirror-model";
import type { BlockContent, Document } from "../../../model/document";
import type { Paragraph } from "../../../model/paragraph";
import { sum } from "../../../model/sum";
import { schema } from "../../schema/schema";
import { originOf } from "../../state/convert/blockOrigins";
import { inlineNodesOf, isWriting } from "../../state/convert/inlineNodes";
import { type FindMatch, getItemStarts } from "../../ui/find/findInDocument";
import { getParagraphPlainText } from "../../ui/find/plainText";

export interface TextRange {
  from: number;
  to: number;
}

/** Letters of a paragraph that stand together; `offset` counts from the paragraph's first one. */
type Stretch = TextRange & { offset: number };

/**
 * Tells where what was found in `document` stands in `doc`, which says the same. The paragraphs of the
 * two differ, since a page break or a text box parts one in several; but both have the same letters in
 * the same order.
 */
export class TextPlaces {
  private readonly paragraphs;
  private readonly stretches: readonly Stretch[][];

  constructor(doc: Node, document: Document) {
    const { content } = document.package.document;
    this.paragraphs = content.filter((block) => block.type === "paragraph");
    const { texts, starts } = listTexts(doc);
    let next = 0;
    this.stretches = this.paragraphs.map((paragraph) => {
      const start = starts.get(paragraph) ?? next;
      const read = readAlong(paragraph, texts, start);
      next = read?.next ?? start;
      return read?.stretches ?? [];
    });
  }

  /**
   * Several ranges when a picture or the number of a note stands between the letters, and none when
   * not all of them are there.
   */
  locate({ paragraphIndex, contentIndex, startOffset, text }: FindMatch): TextRange[] {
    const paragraph = this.paragraphs[paragraphIndex];
    if (!paragraph) return [];
    const start = (getItemStarts(paragraph)[contentIndex] ?? 0) + startOffset;
    const end = start + text.length;
    const ranges: TextRange[] = [];
    for (const { offset, from, to } of this.stretches[paragraphIndex] ?? []) {
      const first = from + Math.max(start - offset, 0);
      const last = Math.min(to, from + end - offset);
      if (first >= last) continue;
      const before = ranges.at(-1);
      if (before?.to === first) before.to = last;
      else ranges.push({ from: first, to: last });
    }
    const length = sum(ranges.map(({ from, to }) => to - from));
    return length === text.length ? ranges : [];
  }
}

interface PlacedText {
  text: string;
  pos: number;
  /** Counts the blocks of the document. */
  block: number;
}

/** The text that can be searched, and where in it each paragraph begins that the author left as it was. */
function listTexts(doc: Node) {
  const texts: PlacedText[] = [];
  const starts = new Map<BlockContent, number>();
  doc.forEach((node, offset, block) => {
    const source = originOf(node)?.block;
    if (source && !starts.has(source)) starts.set(source, texts.length);
    if (node.type !== schema.nodes.paragraph) return;
    let pos = offset + 1;
    for (const inline of inlineNodesOf(node)) {
      const text = getText(inline);
      if (text) texts.push({ text, pos, block });
      pos += inline.nodeSize;
    }
  });
  return { texts, starts };
}

const { insertion, deletion } = schema.marks;

function getText(node: Node): string {
  if (insertion.isInSet(node.marks) || deletion.isInSet(node.marks)) return "";
  if (node.type === schema.nodes.tab) return "\t";
  if (node.type === schema.nodes.hardBreak) return "\n";
  return (isWriting(node) && node.text) || "";
}

/** Finds the letters of a paragraph in the texts from `start` on; null when these say something else. */
function readAlong(paragraph: Paragraph, texts: readonly PlacedText[], start: number) {
  const paragraphText = getParagraphPlainText(paragraph);
  const stretches: Stretch[] = [];
  let offset = 0;
  let next = start;
  let unspelled: number | undefined;
  while (offset < paragraphText.length) {
    const placed = texts[next++];
    if (!placed) return null;
    const { text, pos } = placed;
    if (paragraphText.startsWith(text, offset)) {
      stretches.push({ offset, from: pos, to: pos + text.length });
      offset += text.length;
      continue;
    }
    unspelled ??= countUnspelled(paragraph);
    for (let index = 0; index < text.length; index++) {
      if (text[index] === paragraphText[offset]) {
        stretches.push({ offset, from: pos + index, to: pos + index + 1 });
        offset++;
      } else if (unspelled-- === 0) return null;
    }
  }
  const block = texts[next - 1]?.block;
  while (next > start && texts[next]?.block === block) next++;
  return { stretches, next };
}

/** The symbols and special hyphens, which are letters in the editing document only. */
const countUnspelled = ({ content }: Paragraph): number =>
  sum(
    content.map((item) => {
      if (item.type === "hyperlink")
        return countUnspelled({ type: "paragraph", content: item.children });
      return item.type === "run"
        ? item.content.filter(({ type }) => UNSPELLED.has(type)).length
        : 0;
    }),
  );

const UNSPELLED: ReadonlySet<string> = new Set(["symbol", "softHyphen", "noBreakHyphen"]);
