import type { Attrs, Mark, Node } from "prosemirror-model";

// Tells this page's own elements from pasted ones, whose attributes could hold anything.
const PAGE_KEY = crypto.getRandomValues(new BigUint64Array(1)).join();

/**
 * The attributes of a node or mark as text for "data-attrs", so that what is copied here comes back
 * the same when it is pasted, also what its element does not show. `written` names one that stands
 * in the element anyway and is long.
 */
export function keepAttrs({ type, attrs }: Node | Mark, written?: string): string {
  const defaults = type.spec.attrs ?? {};
  const kept: Record<string, unknown> = {};
  for (const name in attrs) {
    if (name !== written && attrs[name] !== defaults[name]?.default) kept[name] = attrs[name];
  }
  return PAGE_KEY + JSON.stringify(kept);
}

/** What `keepAttrs` wrote on the element; undefined when the element comes from elsewhere. */
export function readKeptAttrs(element: HTMLElement): Attrs | undefined {
  const text = element.getAttribute("data-attrs");
  return text?.startsWith(PAGE_KEY) ? JSON.parse(text.slice(PAGE_KEY.length)) : undefined;
}

/**
 * Attributes from the data attributes of the same names: `fillColor` from "data-fill-color". One
 * that is missing or empty is left out and so takes its default.
 */
export function readDataAttrs(
  { dataset }: HTMLElement,
  texts: readonly string[],
  numbers: readonly string[] = [],
): Record<string, string | number> {
  const attrs: Record<string, string | number> = {};
  for (const name of texts) {
    const text = dataset[name];
    if (text) attrs[name] = text;
  }
  for (const name of numbers) {
    const number = Number.parseFloat(dataset[name] ?? "");
    if (!Number.isNaN(number)) attrs[name] = number;
  }
  return attrs;
}
