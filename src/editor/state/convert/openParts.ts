import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import { flattenContent, groupBy } from "../../../model/inlines";
import {
  isCommentRangeMarker,
  type Paragraph,
  type ParagraphContent,
  type Run,
  type RunContent,
} from "../../../model/paragraph";
import { isRangeStart } from "../../../model/read/rangeMarkers";
import { isMovedMarker, recordAsRead } from "../../../model/source";
import { updateRecord } from "../../../model/updateRecord";
import {
  type BlockOrigin,
  isParagraphOrigin,
  originsOf,
  type ParagraphOrigin,
} from "./blockOrigins";
import { paragraphsIn } from "./commentRanges";
import type { Conversion } from "./conversion";

// A field such as a table of contents begins in one paragraph and ends in another, and so can a bookmark or the range
// of a comment. Without the end the rest of the book would belong to the field, and it would go when that is updated;
// without one of both a cross reference to the bookmark leads nowhere.

type FieldPart = Readonly<{ item: RunContent; run: Run }>;

/** What some paragraphs have of fields that begin or end outside them. */
export function findOpenFields(paragraphs: readonly Paragraph[]): readonly FieldPart[] {
  const parts: FieldPart[] = [];
  const begins: number[] = [];
  for (const { run, item } of paragraphs.flatMap(({ content }) => flattenContent(content))) {
    if (!run || (item.type !== "fieldChar" && item.type !== "instrText")) continue;
    const charType = item.type === "fieldChar" && item.charType;
    const begin = charType === "end" ? begins.pop() : undefined;
    if (begin !== undefined) {
      parts.length = begin;
      continue;
    }
    if (charType === "begin") begins.push(parts.length);
    parts.push({ item, run });
  }
  return parts;
}

/** The marks of ranges that begin or end outside the paragraphs; those that stand between these stay in the file. */
function findOpenMarkers(paragraphs: readonly Paragraph[]): readonly ParagraphContent[] {
  const open = new Map<string, ParagraphContent>();
  for (const { run, item } of paragraphs.flatMap(({ content }) => flattenContent(content))) {
    if (run || !("id" in item) || isMovedMarker(item)) continue;
    const range = `${item.type.replace(/(Start|End)$/, "")} ${item.id}`;
    if (!open.delete(range)) open.set(range, item);
  }
  return [...open.values()];
}

/**
 * Lets what deleted blocks had of fields and ranges that go on elsewhere stand where the text now begins or ends.
 * The `blocks` stand at the places of their nodes, the `children`.
 */
export function keepOpenParts(
  blocks: (BlockContent | undefined)[],
  gone: readonly BlockOrigin[],
  { children, siblings, isCommentShown }: Surroundings,
): void {
  if (gone.length === 0) return;
  const isGone = new Set(gone);
  const isHere = (origin: BlockOrigin | undefined): origin is ParagraphOrigin =>
    origin !== undefined && isParagraphOrigin(origin) && !isGone.has(origin);
  const insert = (items: readonly ParagraphContent[], side: Side, origin?: ParagraphOrigin) => {
    const isOfOrigin = (node: Node, index: number) =>
      blocks[index] !== undefined && originsOf(node).some((one) => one === origin);
    const index =
      side === "ahead" ? children.findIndex(isOfOrigin) : children.findLastIndex(isOfOrigin);
    const [node, block] = [children[index], blocks[index]];
    if (!origin || !node || block?.type !== "paragraph" || items.length === 0) return;
    const at = placeBeside(block, origin, originsOf(node), side);
    blocks[index] = updateRecord(block, { content: block.content.toSpliced(at, 0, ...items) });
  };

  let end = 0;
  for (const [areGone, group] of groupBy(siblings, (origin) => isGone.has(origin))) {
    const start = end;
    end += group.length;
    const parts = areGone ? findOpenParts(group.map(({ block }) => block)) : [];
    const kept = parts.filter((part) => !isCommentRangeMarker(part) || isCommentShown(part.id));
    if (kept.length === 0) continue;
    const previous = siblings.slice(0, start).findLast(isHere);
    const next = siblings.slice(end).find(isHere);
    const goesAhead = (part: ParagraphContent) =>
      !previous || (isRangeStart(part) && next === siblings[end]);
    insert(kept.filter(goesAhead), "ahead", next);
    insert(
      kept.filter((part) => !goesAhead(part)),
      "behind",
      previous,
    );
  }
}

type Side = "ahead" | "behind";
type Surroundings = Readonly<{ children: readonly Node[]; siblings: readonly BlockOrigin[] }> &
  Pick<Conversion, "isCommentShown">;

const findOpenParts = (blocks: readonly BlockContent[]): ParagraphContent[] => {
  const paragraphs = paragraphsIn(blocks);
  const fields = findOpenFields(paragraphs).map(({ run, item }) => ({ ...run, content: [item] }));
  return [...fields, ...findOpenMarkers(paragraphs)];
};

/** Where the text of one paragraph begins or ends in the content of a block that was made of several. */
function placeBeside(
  { content }: Paragraph,
  origin: ParagraphOrigin,
  origins: readonly BlockOrigin[],
  side: Side,
): number {
  const isOfOrigin = (item: ParagraphContent) => origin.block.content.includes(recordAsRead(item));
  if (side === "ahead") {
    const first = origins[0] === origin ? 0 : content.findIndex(isOfOrigin);
    return first < 0 ? content.length : first;
  }
  return origins.at(-1) === origin ? content.length : content.findLastIndex(isOfOrigin) + 1;
}
