import type { Comment } from "../../../../model/document";
import { findElementAt, readPositions } from "../../../paged/geometry/paintedRuns";
import { ownerOf, PENDING_COMMENT_ID } from "../anchors";
import { EMPTY_CELL, PAGE_BREAK, type TrackedChangeEntry } from "../extractTrackedChanges";

export const NEW_COMMENT_CARD = "new-comment-input";
export const commentCardId = (id: number | string) => `comment-${id}`;

/** A card keeps its id when changes before it come or go. */
export function listChangeCards(changes: readonly TrackedChangeEntry[]) {
  const counts = new Map<number, number>();
  return changes.map((change) => {
    const { revisionId } = change;
    const order = counts.get(revisionId) ?? 0;
    counts.set(revisionId, order + 1);
    return { cardId: `tc-${revisionId}-${order}`, change };
  });
}

const MIN_CARD_GAP = 8;

/**
 * Lets each card stand at its words, or below what is there already: the card before it, and the form for a
 * story object. Gives the tops by card id.
 */
export function placeCards(
  targets: ReadonlyMap<string, number>,
  heights: ReadonlyMap<string | undefined, number>,
  form: Pick<HTMLElement, "offsetTop" | "offsetHeight"> | null = null,
): Map<string, number> {
  const tops = new Map<string, number>();
  let bottom = 0;
  for (const [cardId, target] of [...targets].sort(([, a], [, b]) => a - b)) {
    const height = heights.get(cardId) ?? 0;
    let top = Math.max(target, bottom + MIN_CARD_GAP);
    if (form && top + height + MIN_CARD_GAP > form.offsetTop) {
      top = Math.max(top, form.offsetTop + form.offsetHeight + MIN_CARD_GAP);
    }
    tops.set(cardId, top);
    bottom = top + height;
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
  const marked = new Map<number, Element>();
  const changed = new Map<number, Element>();
  const changedAt = new Map<number, Element>();
  // Back to front: the first element counts.
  for (const element of [...pages.querySelectorAll<HTMLElement>(ANCHORS)].toReversed()) {
    const { commentId, revisionId } = element.dataset;
    if (commentId !== undefined) marked.set(ownerOf(Number(commentId)), element);
    if (revisionId === undefined) continue;
    changed.set(Number(revisionId), element);
    changedAt.set(readPositions(element).start, element);
  }
  add(NEW_COMMENT_CARD, marked.get(PENDING_COMMENT_ID));
  for (const { id } of cards.comments) {
    const pos = cards.unmarkedComments?.get(id);
    const block = pos === undefined ? null : findElementAt(pages, pos);
    add(commentCardId(id), marked.get(id) ?? block);
  }
  for (const { cardId, change } of listChangeCards(cards.trackedChanges)) {
    const { revisionId, from, text } = change;
    // Text that several people changed names one of them. It may be the first in a content control or in a cell.
    const places = [from, from + 1, from + 2];
    const painted =
      changed.get(revisionId) ?? places.map((pos) => changedAt.get(pos)).find(Boolean);
    const isNameless = text === PAGE_BREAK || text.startsWith(EMPTY_CELL);
    add(cardId, painted ?? (isNameless ? findBeside(pages, change) : null));
  }
  return targets;
}

/**
 * What stands in an empty cell, or what a page break parts: the start of the new page or, at the end of the text, what
 * stands before it.
 */
const findBeside = (pages: Element, { from, to }: TrackedChangeEntry) =>
  findElementAt(pages, from + 1) ?? findElementAt(pages, to) ?? findElementAt(pages, from, "end");

const ANCHORS = "[data-comment-id], [data-revision-id]";
