import type { Node } from "prosemirror-model";
import type { Document } from "../../../model/document";
import { schema } from "../../schema/schema";
import { inlineNodesOf, isWriting } from "../../state/convert/inlineNodes";
import { NO_BREAK_HYPHEN, SOFT_HYPHEN } from "../../state/convert/inlineToNodes";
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
    const texts = listTexts(doc);
    this.stretches = this.paragraphs.map((paragraph) =>
      takeStretches(texts, getParagraphPlainText(paragraph)),
    );
  }

  /** Several ranges when a picture or the number of a note stands between the letters. */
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
    return ranges;
  }
}

interface PlacedText {
  text: string;
  pos: number;
}

/** The file format has hyphens that are no characters: in the editing document they are. */
const HYPHENS = new RegExp(`([${NO_BREAK_HYPHEN}${SOFT_HYPHEN}])`);

/** The text that can be searched, the last of it first. Such hyphens stand alone. */
function listTexts(doc: Node): PlacedText[] {
  const texts: PlacedText[] = [];
  doc.forEach((block, offset) => {
    if (block.type !== schema.nodes.paragraph) return;
    let pos = offset + 1;
    for (const node of inlineNodesOf(block)) {
      let start = pos;
      for (const text of getText(node).split(HYPHENS)) {
        if (text) texts.push({ text, pos: start });
        start += text.length;
      }
      pos += node.nodeSize;
    }
  });
  return texts.reverse();
}

const { insertion, deletion } = schema.marks;

function getText(node: Node): string {
  if (insertion.isInSet(node.marks) || deletion.isInSet(node.marks)) return "";
  if (node.type === schema.nodes.tab) return "\t";
  if (node.type === schema.nodes.hardBreak) return "\n";
  return (isWriting(node) && node.text) || "";
}

/** Takes the next ones away, as far as they say the same as `paragraphText`. */
function takeStretches(texts: PlacedText[], paragraphText: string): Stretch[] {
  const stretches: Stretch[] = [];
  let offset = 0;
  while (offset < paragraphText.length) {
    const next = texts.pop();
    if (!next) break;
    const { text, pos } = next;
    if (paragraphText.startsWith(text, offset)) {
      stretches.push({ offset, from: pos, to: pos + text.length });
      offset += text.length;
    } else if (!HYPHENS.test(text)) break;
  }
  return stretches;
}
