import { becomeLike, takeAttributes } from "./becomeLike";

/** A part of a page. */
export interface PagePart {
  /** All that its look depends on. */
  source: readonly unknown[];
  /** `stale` is a part that is not needed any more: `paintWhole` can make this one out of it. */
  paint(stale?: HTMLElement): HTMLElement;
  /** For what can change while the look stays: its place, for instance. */
  update?(element: HTMLElement): void;
}

interface PaintedPart {
  element: HTMLElement;
  source: readonly unknown[];
}

/** By their parent. */
const paintedParts = new WeakMap<Element, readonly PaintedPart[]>();

/**
 * Gives `parent` these children. One that already looks as it should stays where it is, and one that
 * does not becomes like it.
 */
export function paintParts(parent: Element, parts: readonly PagePart[]): void {
  const shown = new Set(
    paintedParts.get(parent)?.filter(({ element }) => element.parentNode === parent),
  );
  const kept = parts.map(({ source }) => {
    const part = findPart(shown, source);
    if (part) shown.delete(part);
    return part;
  });
  const painted = parts.map((part, index) => {
    const [stale] = shown;
    const element = kept[index]?.element ?? repaint(part, stale?.element);
    if (element === stale?.element) shown.delete(stale);
    part.update?.(element);
    return { element, source: part.source };
  });
  for (const { element } of shown) element.remove();
  for (const [index, { element }] of painted.entries()) {
    const standing = parent.children[index];
    if (standing !== element) parent.insertBefore(element, standing ?? null);
  }
  paintedParts.set(parent, painted);
}

/**
 * Fills a new, empty element with its parts. If `stale` can take its place, it does, and keeps those
 * parts that look the same.
 */
export function paintWhole(
  empty: HTMLElement,
  parts: readonly PagePart[],
  stale?: HTMLElement,
): HTMLElement {
  const element = stale && paintedParts.has(stale) && takeAttributes(stale, empty) ? stale : empty;
  paintParts(element, parts);
  return element;
}

function repaint({ paint, update }: PagePart, stale: HTMLElement | undefined): HTMLElement {
  const element = paint(stale);
  if (!stale || element === stale) return element;
  update?.(element);
  // What has parts of its own cannot take over those of another: they are known by their sources.
  return paintedParts.has(element) || paintedParts.has(stale)
    ? element
    : becomeLike(stale, element);
}

/** Mostly the first one that is left. */
function findPart(shown: Iterable<PaintedPart>, source: readonly unknown[]) {
  for (const part of shown) if (isSameSource(part.source, source)) return part;
  return undefined;
}

export const isSameSource = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((item, index) => item === b[index]);
