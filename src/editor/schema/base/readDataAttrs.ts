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
