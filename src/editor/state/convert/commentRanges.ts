import type { BlockContent } from "../../../model/document";
import {
  type CommentRangeMarker,
  isCommentRangeMarker,
  type Paragraph,
  type ParagraphContent,
} from "../../../model/paragraph";
import { isMovedMarker } from "../../../model/source";
import { groupBy, type Strand } from "../../../model/strands";
import { updateRecord } from "../../../model/updateRecord";

/** Puts the range of each comment around the strands that carry it. */
export function insertCommentRanges(strands: readonly Strand[]): readonly Strand[] {
  if (strands.every(({ commentId }) => commentId === undefined)) return strands;
  const ranged: Strand[] = [];
  let open: number | undefined;
  const moveTo = (id: number | undefined) => {
    if (id === open) return;
    if (open !== undefined) ranged.push({ item: { type: "commentRangeEnd", id: open } });
    if (id !== undefined) ranged.push({ item: { type: "commentRangeStart", id } });
    open = id;
  };
  const commentIds = commentIdsOf(strands);
  for (const [index, strand] of strands.entries()) {
    moveTo(commentIds[index]);
    ranged.push(strand);
  }
  moveTo(undefined);
  return ranged;
}

/**
 * A range cannot begin or end inside a link: the link's first text decides, unless a comment stands
 * nowhere else.
 */
function commentIdsOf(strands: readonly Strand[]): (number | undefined)[] {
  const groups = groupBy(strands, (strand) => strand.link ?? strand);
  const outer = new Set(groups.map(([, group]) => group[0]?.commentId));
  return groups.flatMap(([, group]) => {
    const inner = group.find(({ commentId }) => !outer.has(commentId));
    const id = group[0]?.commentId ?? inner?.commentId;
    return group.map(() => id);
  });
}

/** Makes one range of several for the same comment: from the first start to the last end. */
export function joinCommentRanges(
  blocks: readonly BlockContent[],
  commentIds: ReadonlySet<number> = new Set(),
): readonly BlockContent[] {
  if (commentIds.size === 0) return blocks;
  const starts = new Map<number, ParagraphContent>();
  const ends = new Map<number, ParagraphContent>();
  for (const { content } of paragraphsIn(blocks)) {
    for (const item of content) {
      if (item.type === "commentRangeStart" && !starts.has(item.id)) starts.set(item.id, item);
      if (item.type === "commentRangeEnd") ends.set(item.id, item);
    }
  }
  const isSurplus = (item: ParagraphContent) =>
    isCommentRangeMarker(item) &&
    commentIds.has(item.id) &&
    item !== (item.type === "commentRangeStart" ? starts : ends).get(item.id);
  return withContents(blocks, (content) => content.filter((item) => !isSurplus(item)));
}

/** The comments whose ranges begin or end in the blocks, not between them: those markers stay in the file. */
export const findRangeEnds = (blocks: readonly BlockContent[]): number[] =>
  paragraphsIn(blocks).flatMap(({ content }) =>
    content
      .filter(isCommentRangeMarker)
      .filter((marker) => !isMovedMarker(marker))
      .map(({ id }) => id),
  );

/**
 * Lets a range begin or end with the paragraph that still has its other end, when the paragraph with
 * this one was deleted: a comment without a whole range is lost to other programs.
 */
export function closeCommentRanges(
  blocks: readonly BlockContent[],
  commentIds: ReadonlySet<number>,
): readonly BlockContent[] {
  if (commentIds.size === 0) return blocks;
  const markers = paragraphsIn(blocks).flatMap(({ content }) =>
    content.filter(isCommentRangeMarker).filter(({ id }) => commentIds.has(id)),
  );
  const open = markers.filter(
    ({ id, type }) => !markers.some((other) => other.id === id && other.type !== type),
  );
  if (open.length === 0) return blocks;
  return withContents(blocks, (content) => {
    const here = open.filter((marker) => content.includes(marker));
    const missing = (type: CommentRangeMarker["type"]) =>
      here.filter((marker) => marker.type !== type).map(({ id }) => ({ type, id }));
    return [...missing("commentRangeStart"), ...content, ...missing("commentRangeEnd")];
  });
}

export const paragraphsIn = (blocks: readonly BlockContent[]): Paragraph[] =>
  blocks.flatMap((block) =>
    block.type === "paragraph"
      ? block
      : block.rows.flatMap(({ cells }) => cells.flatMap(({ content }) => paragraphsIn(content))),
  );

const withContents = (
  blocks: readonly BlockContent[],
  edit: (content: Paragraph["content"]) => Paragraph["content"],
): BlockContent[] =>
  blocks.map((block) =>
    block.type === "paragraph"
      ? updateRecord(block, { content: edit(block.content) })
      : updateRecord(block, {
          rows: block.rows.map((row) =>
            updateRecord(row, {
              cells: row.cells.map((cell) =>
                updateRecord(cell, { content: withContents(cell.content, edit) }),
              ),
            }),
          ),
        }),
  );
