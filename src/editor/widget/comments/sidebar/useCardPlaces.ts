import {
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { type Cards, findTargets, NEW_COMMENT_CARD, placeCards } from "./cardPlaces";

interface ColumnState extends Cards {
  /** The root element of the pages. */
  editorContainerRef: RefObject<HTMLElement | null> | undefined;
  subscribeToPainting: SubscribeToPainting | undefined;
  /** Where the box for a new comment belongs while its words are not painted; null without one. */
  newCommentTarget: number | null;
  /** Of the form for a story object, which covers no card; undefined without one. */
  objectFormId: number | undefined;
  expandedCard: string | null;
}

export type SubscribeToPainting = (onPainted: () => void) => () => void;

/** Cards by their ids. A card that is not measured yet is there without a top. */
type CardTops = ReadonlyMap<string, number | undefined>;

/** While a book opens, cards jump to their places; later they glide. */
const SETTLING_MS = 400;

/** Says which cards are to be drawn, and where. They follow the pages as these are painted. */
export function useCardPlaces(column: RefObject<HTMLElement | null>, state: ColumnState) {
  const { editorContainerRef, subscribeToPainting, newCommentTarget, expandedCard } = state;
  const { comments, unmarkedComments, trackedChanges, objectFormId } = state;
  const [tops, setTops] = useState<CardTops>(new Map());
  const [isSettled, setIsSettled] = useState(false);
  const lastTargets = useRef<ReadonlyMap<string, number>>(new Map());

  const updateCardPositions = useEffectEvent(() => {
    const root = editorContainerRef?.current;
    if (!root || !column.current) return;
    const targets = findTargets(root, state);
    const heights = measureCards(column.current);
    // What the author is reading or answering stays, also when its page is emptied far from the view.
    if (expandedCard !== null && heights.has(expandedCard) && !targets.has(expandedCard)) {
      targets.set(expandedCard, lastTargets.current.get(expandedCard) ?? 0);
    }
    if (newCommentTarget === null) targets.delete(NEW_COMMENT_CARD);
    else if (!targets.has(NEW_COMMENT_CARD)) targets.set(NEW_COMMENT_CARD, newCommentTarget);
    lastTargets.current = targets;
    const isDrawn = [...targets.keys()].every((cardId) => heights.has(cardId));
    const next: CardTops = isDrawn
      ? placeCards(targets, heights, findObjectForm(root))
      : new Map([...targets.keys()].map((cardId) => [cardId, tops.get(cardId)]));
    if (!isSame(tops, next)) setTops(next);
  });

  // Again after each new drawing, before it is seen, until all cards are measured.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them can change what is drawn.
  useLayoutEffect(
    () => updateCardPositions(),
    [
      tops,
      comments,
      unmarkedComments,
      trackedChanges,
      newCommentTarget,
      objectFormId,
      expandedCard,
    ],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: with other tops other cards are drawn.
  useEffect(() => {
    const root = editorContainerRef?.current;
    const form = root && findObjectForm(root);
    const cards = [...(column.current?.children ?? []), ...(form ? [form] : [])];
    return root ? watchSizes({ root, cards, subscribeToPainting }, updateCardPositions) : undefined;
  }, [tops, objectFormId, editorContainerRef, subscribeToPainting, column]);

  useEffect(() => {
    const timer = setTimeout(() => setIsSettled(true), SETTLING_MS);
    return () => clearTimeout(timer);
  }, []);
  return { tops, isSettled };
}

interface WatchedParts extends Pick<ColumnState, "subscribeToPainting"> {
  root: Element;
  cards: readonly Element[];
}

/** Calls back when the pages were painted or emptied, or a card has grown. */
function watchSizes(
  { root, cards, subscribeToPainting }: WatchedParts,
  onChange: () => void,
): () => void {
  // Scrolling paints pages as well, without a word to anyone.
  const scrolling = new MutationObserver(onChange);
  const pages = root.querySelector(".paged-editor__pages");
  if (pages) scrolling.observe(pages, { childList: true, subtree: true });
  const unsubscribe = subscribeToPainting?.(() => {
    scrolling.takeRecords();
    onChange();
  });

  let frame = 0;
  const schedule = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(onChange);
  };
  const sizes = new ResizeObserver(schedule);
  for (const element of [root, ...cards]) sizes.observe(element);
  root.addEventListener("transitionend", schedule); // a new zoom takes its time
  return () => {
    scrolling.disconnect();
    unsubscribe?.();
    cancelAnimationFrame(frame);
    sizes.disconnect();
    root.removeEventListener("transitionend", schedule);
  };
}

const measureCards = (column: Element) =>
  new Map<string | undefined, number>(
    [...column.querySelectorAll<HTMLElement>("[data-card-id]")].map((card) => [
      card.dataset.cardId,
      card.offsetHeight,
    ]),
  );

const findObjectForm = (root: Element) => root.querySelector<HTMLElement>(".docx-add-object-card");

const isSame = (a: CardTops, b: CardTops) =>
  a.size === b.size && [...a].every(([cardId, top]) => b.has(cardId) && b.get(cardId) === top);
