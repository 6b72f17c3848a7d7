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

/** Lets the arrow keys walk through what lies in a menu or a grid, as it lies there. */
export function moveFocusByArrow(event: KeyboardEvent<HTMLElement>): void {
  const direction = DIRECTIONS.get(event.key);
  const { currentTarget, target } = event;
  if (!direction || event.defaultPrevented || !(target instanceof Element)) return;
  if (!currentTarget.contains(target) || target.matches(TAKES_ARROWS)) return;

  const from = middleOf(target);
  const others = focusablesIn(currentTarget)
    .filter((element) => element !== target)
    .map((element) => {
      const { x, y } = middleOf(element);
      const [dx, dy] = [x - from.x, y - from.y];
      const along = dx * direction.x + dy * direction.y;
      const across = Math.abs(dx * direction.y) + Math.abs(dy * direction.x);
      return { element, along, across };
    })
    // Straight on counts for more than near.
    .toSorted((a, b) => a.along + 4 * a.across - (b.along + 4 * b.across));
  // Behind the last one comes the first one.
  const next = others.find(({ along }) => along > 1) ?? others.find(({ along }) => along < -1);
  event.preventDefault();
  next?.element.focus();
}

function middleOf(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}
