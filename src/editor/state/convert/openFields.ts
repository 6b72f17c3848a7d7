import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import { flattenContent } from "../../../model/inlines";
import type { Paragraph, Run, RunContent } from "../../../model/paragraph";
import { updateRecord } from "../../../model/updateRecord";
import { type BlockOrigin, type FoundBlocks, isParagraphOrigin, originOf } from "./blockOrigins";

// A field such as a table of contents begins in one paragraph and ends in another, with characters that no page
// shows. Without the one that ends it, the rest of the book would belong to it, and go when it is updated.

type FieldPart = Readonly<{ item: RunContent; run: Run; paragraph: Paragraph }>;

/** What some paragraphs have of fields that begin or end outside them. */
export function findOpenFields(paragraphs: readonly Paragraph[]): readonly FieldPart[] {
  const parts: FieldPart[] = [];
  const begins: number[] = [];
  for (const paragraph of paragraphs) {
    for (const { run, item } of flattenContent(paragraph.content)) {
      if (!run || (item.type !== "fieldChar" && item.type !== "instrText")) continue;
      const charType = item.type === "fieldChar" && item.charType;
      const begin = charType === "end" ? begins.pop() : undefined;
      if (begin !== undefined) {
        parts.length = begin;
        continue;
      }
      if (charType === "begin") begins.push(parts.length);
      parts.push({ item, run, paragraph });
    }
  }
  return parts;
}

/**
 * Puts what deleted paragraphs had of such fields into the paragraph before them, else into the first one. The
 * `blocks` stand at the places of their nodes, the `children`.
 */
export function keepOpenFields(
  blocks: (BlockContent | undefined)[],
  gone: readonly BlockOrigin[],
  { children, siblings, present }: Siblings,
): void {
  const paragraphs = gone.filter(isParagraphOrigin).map(({ block }) => block);
  const isHere = (one: BlockOrigin) => isParagraphOrigin(one) && present.has(one);
  const additions = new Map<number, { before: Run[]; behind: Run[] }>();
  for (const { item, run, paragraph } of findOpenFields(paragraphs)) {
    const place = siblings.findIndex(({ block }) => block === paragraph);
    const previous = siblings.slice(0, place).findLast(isHere);
    const neighbour = previous ?? siblings.find(isHere);
    const index = children.findIndex((node) => originOf(node) === neighbour);
    const added = additions.get(index) ?? { before: [], behind: [] };
    added[previous ? "behind" : "before"].push({ ...run, content: [item] });
    additions.set(index, added);
  }
  for (const [index, { before, behind }] of additions) {
    const block = blocks[index];
    if (block?.type !== "paragraph") continue;
    blocks[index] = updateRecord(block, { content: [...before, ...block.content, ...behind] });
  }
}

type Siblings = Readonly<{
  children: readonly Node[];
  siblings: readonly BlockOrigin[];
  present: FoundBlocks;
}>;
