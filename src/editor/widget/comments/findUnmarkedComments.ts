import type { Node } from "prosemirror-model";
import type { BlockContent, Comment } from "../../../model/document";
import { remember } from "../../../model/remember";
import { markAttrs } from "../../schema/base/markAttrs";
import { originOf } from "../../state/convert/blockOrigins";
import { paragraphsIn } from "../../state/convert/commentRanges";
import { ownerOf } from "./anchors";

/**
 * Where the blocks begin in which comments of the file stand that no text can show, since text shows one
 * comment. The other programs' replies are among them: these stand at the words of what they answer. Those
 * that stand nowhere are shown at the beginning.
 */
export function findUnmarkedComments(
  doc: Node,
  strayIds: readonly number[],
): ReadonlyMap<number, number> {
  const places = new Map(strayIds.map((id) => [id, 0]));
  const marked = new Set<number>();
  doc.forEach((block, pos) => {
    const comments = commentsIn(block);
    for (const id of comments.marked) marked.add(id);
    for (const id of comments.ranged) if (!places.has(id)) places.set(id, pos);
  });
  for (const id of marked) places.delete(id);
  return places;
}

interface BlockComments {
  readonly marked: readonly number[];
  /** Those whose ranges begin in the block of the file, and that were never shown on its text. */
  readonly ranged: readonly number[];
}

const commentsIn = remember((block: Node): BlockComments => {
  const origin = originOf(block);
  const shown = new Set(origin?.nodes.flatMap(findMarks));
  const ranged = origin ? findRanges([origin.block]) : [];
  return { marked: findMarks(block), ranged: ranged.filter((id) => !shown.has(id)) };
});

const findMarks = remember((block: Node): readonly number[] => {
  const marked: number[] = [];
  block.descendants((node) => {
    for (const mark of node.marks) {
      if (mark.type.name === "comment") marked.push(ownerOf(markAttrs<"comment">(mark).commentId));
    }
  });
  return marked;
});

/**
 * The comments without those whose text the author has deleted, and the replies to these. `strayIds`
 * never had any text.
 */
export function withoutLostComments(
  comments: readonly Comment[],
  { doc, blocks, strayIds }: CommentPlaces,
): readonly Comment[] {
  if (comments.length === 0) return comments;
  const present = new Set([
    ...strayIds,
    ...findRanges(blocks),
    ...doc.children.flatMap((block) => findMarks(block)),
  ]);
  const isLost = ({ id, parentId, answersChange }: Comment) =>
    !answersChange && !present.has(parentId ?? id);
  return comments.some(isLost) ? comments.filter((comment) => !isLost(comment)) : comments;
}

type CommentPlaces = Readonly<{
  doc: Node;
  /** Those that the text is saved as. */
  blocks: readonly BlockContent[];
  strayIds: readonly number[];
}>;

/** The comments that a file ties to none of its text. */
export function findStrayComments(
  comments: readonly Comment[],
  blocks: readonly BlockContent[],
): number[] {
  if (comments.length === 0) return [];
  const ranged = new Set(findRanges(blocks));
  return comments.map(({ id }) => id).filter((id) => !ranged.has(id));
}

const findRanges = (blocks: readonly BlockContent[]): number[] =>
  paragraphsIn(blocks)
    .flatMap(({ content }) => content)
    .flatMap((item) => (item.type === "commentRangeStart" ? item.id : []));
