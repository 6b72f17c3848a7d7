import type { BlockContent } from "../../../model/document";
import { groupBy, type Inline } from "../../../model/inlines";
import {
  type CommentRangeMarker,
  isCommentRangeMarker,
  type Paragraph,
  type ParagraphContent,
} from "../../../model/paragraph";
import { updateRecord } from "../../../model/updateRecord";

export type CommentedInline = Inline &
  Readonly<{
    /** The comment on it, when the content has no range for that comment yet. */
    commentId?: number | undefined;
    /** The comment on its text or none. No object shows any, and what has no place on the page is neither. */
    shown?: number | "none" | "object";
  }>;

/**
 * Lets the ranges of comments begin and end with the text that shows them. Where the author wrote or deleted letters
 * that stand there anyway, a comparison with the old text can't tell which are left.
 */
export function fitCommentRanges(inlines: readonly CommentedInline[]): CommentedInline[] {
  const fitted = [...inlines];
  for (const marker of inlines) {
    const { item } = marker;
    if (!isCommentRangeMarker(item)) continue;
    const isShowing = ({ shown }: CommentedInline) => shown === item.id;
    const [inwards, edge] =
      item.type === "commentRangeStart"
        ? [1, fitted.findIndex(isShowing)]
        : [-1, fitted.findLastIndex(isShowing)];
    if (edge < 0) continue;
    const at = fitted.indexOf(marker);
    const isInside = (edge - at) * inwards < 0;
    let place = isInside ? edge : at;
    for (let next = at + inwards; !isInside && isPassed(fitted[next]); next += inwards) {
      if (fitted[next]?.shown === "none") place = next;
    }
    fitted.splice(place, 0, ...fitted.splice(at, 1));
  }
  return fitted;
}

const isPassed = (inline: CommentedInline | undefined) =>
  inline !== undefined && (inline.shown === "none" || inline.shown === undefined);

/**
 * Puts the range of each comment around the inlines that carry it. None can begin or end inside a link: the
 * link's first text decides, unless a comment stands nowhere else.
 */
export function insertCommentRanges(inlines: readonly CommentedInline[]): readonly Inline[] {
  const groups = groupBy(inlines, (inline) => inline.link ?? inline).map(([, group]) => group);
  const outer = new Set(groups.map(([first]) => first?.commentId));
  const commentOf = (group: readonly CommentedInline[]) =>
    group[0]?.commentId ?? group.find(({ commentId }) => !outer.has(commentId))?.commentId;
  return groupBy(groups, commentOf).flatMap(([id, commented]): readonly Inline[] => {
    if (id === undefined) return commented.flat();
    const marker = (type: CommentRangeMarker["type"]): Inline => ({ item: { type, id } });
    return [marker("commentRangeStart"), ...commented.flat(), marker("commentRangeEnd")];
  });
}

/**
 * Lets each of the comments have one whole range, without which it is lost to other programs: from the
 * first start to the last end of several, and from or to the edge of the paragraph that has one end when
 * the paragraph with the other was deleted.
 */
export function completeCommentRanges(
  blocks: readonly BlockContent[],
  commentIds: ReadonlySet<number>,
): readonly BlockContent[] {
  if (commentIds.size === 0) return blocks;
  const isChanged = (item: ParagraphContent): item is CommentRangeMarker =>
    isCommentRangeMarker(item) && commentIds.has(item.id);
  const markers = paragraphsIn(blocks).flatMap(({ content }) => content.filter(isChanged));
  const isStart = ({ type }: CommentRangeMarker) => type === "commentRangeStart";
  const byId = (some: readonly CommentRangeMarker[]) => new Map(some.map((one) => [one.id, one]));
  const starts = byId(markers.filter(isStart).reverse());
  const ends = byId(markers.filter((marker) => !isStart(marker)));
  const isSurplus = (item: ParagraphContent) =>
    isChanged(item) && item !== starts.get(item.id) && item !== ends.get(item.id);
  return withContents(blocks, (content) => {
    const kept = content.filter((item) => !isSurplus(item));
    const missing = (type: CommentRangeMarker["type"], present: ReadonlyMap<number, unknown>) =>
      kept.filter(isChanged).flatMap(({ id }) => (present.has(id) ? [] : { type, id }));
    return [...missing("commentRangeStart", starts), ...kept, ...missing("commentRangeEnd", ends)];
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
