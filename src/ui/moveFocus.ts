import type { KeyboardEvent } from "react";

const FOCUSABLE =
  ":is(a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex]):not([tabindex='-1'])";
const TAKES_ARROWS =
  "input:not([type='checkbox']), textarea, select, [role='slider'], [role='tab']";

const DIRECTIONS = new Map([
  ["ArrowRight", { x: 1, y: 0 }],
  ["ArrowLeft", { x: -1, y: 0 }],
  ["ArrowDown", { x: 0, y: 1 }],
  ["ArrowUp", { x: 0, y: -1 }],
]);

export const focusablesIn = (box: Element): HTMLElement[] =>
  [...box.querySelectorAll<HTMLElement>(FOCUSABLE)].filter((element) => element.checkVisibility());

const STRAIGHT_ON = 4;

interface Place {
  x: number;
  y: number;
}

/** Lets the arrow keys, Home and End walk through what lies in a menu or a grid, as it lies there. */
export function moveFocusByArrow(event: KeyboardEvent<HTMLElement>): void {
  const { key, currentTarget, target } = event;
  const isForEdge = key === "Home" || key === "End";
  if (!DIRECTIONS.has(key) && !isForEdge) return;
  if (event.defaultPrevented || !(target instanceof Element)) return;
  const isUpOrDown = key === "ArrowUp" || key === "ArrowDown";
  const isTaken = target.matches(TAKES_ARROWS) && !(isUpOrDown && target.matches("[type='text']"));
  if (!currentTarget.contains(target) || isTaken) return;
  event.preventDefault();
  const elements = focusablesIn(currentTarget);
  const others = elements.filter((element) => element !== target);
  // These lead to the next row, wherever in it something stands.
  const sideways = isUpOrDown ? 0.25 : STRAIGHT_ON;
  const next = isForEdge
    ? elements.at(key === "Home" ? 0 : -1)
    : findByArrow(key, middleOf(target), others, middleOf, sideways);
  next?.focus();
}

/**
 * Where an arrow key leads from a place: what lies `sideways` of its way counts as so many times as far.
 * Undefined for other keys, and where there is nothing.
 */
export function findByArrow<Item>(
  key: string,
  from: Place,
  others: readonly Item[],
  placeOf: (item: Item) => Place,
  sideways = STRAIGHT_ON,
): Item | undefined {
  const direction = DIRECTIONS.get(key);
  if (!direction) return undefined;
  const ways = others
    .map((item) => {
      const { x, y } = placeOf(item);
      const [dx, dy] = [x - from.x, y - from.y];
      const along = dx * direction.x + dy * direction.y;
      const across = Math.abs(dx * direction.y) + Math.abs(dy * direction.x);
      return { item, along, across };
    })
    .toSorted((a, b) => a.along + sideways * a.across - (b.along + sideways * b.across));
  // Behind the last one comes the first one.
  const next = ways.find(({ along }) => along > 1) ?? ways.find(({ along }) => along < -1);
  return next?.item;
}

/** Lets Tab pass the rest of what the arrow keys lead through. */
export function leaveByTab({ key, shiftKey, currentTarget }: KeyboardEvent<HTMLElement>): void {
  if (key !== "Tab") return;
  // From there the browser goes on to what stands beside it.
  focusablesIn(currentTarget)
    .at(shiftKey ? 0 : -1)
    ?.focus({ preventScroll: true });
}

/** The same for a toolbar, of which a part may be scrolled away. */
export function moveInToolbar(event: KeyboardEvent<HTMLElement>): void {
  const { key, target, currentTarget } = event;
  leaveByTab(event);
  const items = focusablesIn(currentTarget);
  const index = items.indexOf(target as HTMLElement);
  const next = { ArrowRight: (index + 1) % items.length, ArrowLeft: index - 1, Home: 0, End: -1 }[
    key
  ];
  if (next === undefined || (target as Element).matches(TAKES_ARROWS)) return;
  event.preventDefault();
  items.at(next)?.focus();
}

function middleOf(element: Element): Place {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}
