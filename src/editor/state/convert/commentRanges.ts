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

export type CommentedStrand = Strand &
  Readonly<{
    /** The comment on it, when the content has no range for that comment yet. */
    commentId?: number | undefined;
  }>;

/** Puts the range of each comment around the strands that carry it. */
export function insertCommentRanges(strands: readonly CommentedStrand[]): readonly Strand[] {
  if (strands.every(({ commentId }) => commentId === undefined)) return strands;
  const ranged: Strand[] = [];
  let open: number | undefined;
  const moveTo = (id: number | undefined) => {
    if (id === open) return;
    if (open !== undefined) ranged.push({ thing: { type: "commentRangeEnd", id: open } });
    if (id !== undefined) ranged.push({ thing: { type: "commentRangeStart", id } });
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
function commentIdsOf(strands: readonly CommentedStrand[]): (number | undefined)[] {
  const groups = groupBy(strands, (strand) => strand.link ?? strand);
  const outer = new Set(groups.map(([, group]) => group[0]?.commentId));
  return groups.flatMap(([, group]) => {
    const inner = group.find(({ commentId }) => !outer.has(commentId));
    const id = group[0]?.commentId ?? inner?.commentId;
    return group.map(() => id);
  });
}

/**
 * Lets each of the comments have one whole range, without which it is lost to other programs: from the
 * first start to the last end of several, and from or to the edge of the paragraph that has one end when
 * the paragraph with the other was deleted.
 */
export function settleCommentRanges(
  blocks: readonly BlockContent[],
  commentIds: ReadonlySet<number>,
): readonly BlockContent[] {
  if (commentIds.size === 0) return blocks;
  const starts = new Map<number, CommentRangeMarker>();
  const ends = new Map<number, CommentRangeMarker>();
  const isChanged = (item: ParagraphContent): item is CommentRangeMarker =>
    isCommentRangeMarker(item) && commentIds.has(item.id);
  for (const { content } of paragraphsIn(blocks)) {
    for (const marker of content.filter(isChanged)) {
      if (marker.type === "commentRangeEnd") ends.set(marker.id, marker);
      else if (!starts.has(marker.id)) starts.set(marker.id, marker);
    }
  }
  const isSurplus = (item: ParagraphContent) =>
    isChanged(item) && item !== starts.get(item.id) && item !== ends.get(item.id);
  return withContents(blocks, (content) => {
    const kept = content.filter((item) => !isSurplus(item));
    const missing = (type: CommentRangeMarker["type"], present: ReadonlyMap<number, unknown>) =>
      kept.filter(isChanged).flatMap(({ id }) => (present.has(id) ? [] : { type, id }));
    return [...missing("commentRangeStart", starts), ...kept, ...missing("commentRangeEnd", ends)];
  });
}

/** The comments whose ranges begin or end in the blocks, not between them: those markers stay in the file. */
export const findRangeEnds = (blocks: readonly BlockContent[]): number[] =>
  paragraphsIn(blocks).flatMap(({ content }) =>
    content
      .filter(isCommentRangeMarker)
      .filter((marker) => !isMovedMarker(marker))
      .map(({ id }) => id),
  );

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
