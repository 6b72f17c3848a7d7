import type { Comment } from "../../../../model/document";
import type { TrackedChangeEntry } from "../extractTrackedChanges";

export const NEW_COMMENT_CARD = "new-comment-input";
export const commentCardId = (id: number | string) => `comment-${id}`;
export const changeCardId = ({ revisionId }: TrackedChangeEntry, index: number) =>
  `tc-${revisionId}-${index}`;

const MIN_CARD_GAP = 8;

/** Lets each card stand at its words, or below the one before it. Gives the tops by card id. */
export function placeCards(
  targets: ReadonlyMap<string, number>,
  heights: ReadonlyMap<string | undefined, number>,
): Map<string, number> {
  const tops = new Map<string, number>();
  let bottom = 0;
  for (const [cardId, target] of [...targets].sort(([, a], [, b]) => a - b)) {
    const top = Math.max(target, bottom + MIN_CARD_GAP);
    tops.set(cardId, top);
    bottom = top + (heights.get(cardId) ?? 0);
  }
  return tops;
}

export interface Cards {
  readonly comments: readonly Comment[];
  readonly unmarkedComments: ReadonlyMap<number, number> | undefined;
  readonly trackedChanges: readonly TrackedChangeEntry[];
}

/** How high the words of the cards stand, of those whose words are painted. `root` holds the pages. */
export function findTargets(root: Element, cards: Cards): Map<string, number> {
  const targets = new Map<string, number>();
  const pages = root.querySelector(".paged-editor__pages");
  if (!pages) return targets;
  const origin = root.getBoundingClientRect().top - root.scrollTop;
  const add = (cardId: string, element: Element | null | undefined) => {
    if (element) targets.set(cardId, element.getBoundingClientRect().top - origin);
  };
  const marked = new Map<string | null, Element>();
  const changed = new Map<string | null, Element>();
  // Back to front: the first element counts.
  for (const element of [...pages.querySelectorAll(ANCHORS)].toReversed()) {
    marked.set(element.getAttribute("data-comment-id"), element);
    changed.set(element.getAttribute("data-revision-id"), element);
  }
  for (const { id } of cards.comments) {
    const pos = cards.unmarkedComments?.get(id);
    const block = pos === undefined ? null : pages.querySelector(`[data-pm-start="${pos}"]`);
    add(commentCardId(id), marked.get(String(id)) ?? block);
  }
  for (const [index, change] of cards.trackedChanges.entries()) {
    add(changeCardId(change, index), changed.get(String(change.revisionId)));
  }
  return targets;
}

const ANCHORS = "[data-comment-id], [data-revision-id]";
