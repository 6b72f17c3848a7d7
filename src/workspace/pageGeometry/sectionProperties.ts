import { childOrderOf, elementName } from "../../docx/write/childOrder";

// The properties of sections are found and changed in the text of the document part: a whole novel
// need not be read for them, and all else stays as it is written.

/**
 * A section's properties: the attributes, the children, and the record of a tracked change, which
 * holds the earlier properties in an element of the same name.
 */
const SECTION =
  /<w:sectPr(\s[^>]*?)?(?:\/>|>(.*?)(<w:sectPrChange\s[^>]*?(?:\/>|>.*?<\/w:sectPrChange>)\s*)?<\/w:sectPr>)/gs;

/** The children of every section's properties, as text, in document order. */
export const findSections = (documentXml: string): string[] =>
  Array.from(documentXml.matchAll(SECTION), ([, , children = ""]) => children);

/** The tag of a child without content, or "". */
export const findTag = (children: string, name: string): string =>
  tagPattern(name).exec(children)?.[0] ?? "";

/** Null when the attribute is missing or no whole number without a sign. */
export function readNumber(tag: string, attribute: string): number | null {
  const digits = new RegExp(`\\s${attribute}="(\\d+)"`).exec(tag)?.[1];
  return digits === undefined ? null : Number(digits);
}

/** Gives every section these tags in place of those of the same name. */
export function setTags(documentXml: string, tags: readonly string[]): string {
  if (documentXml.search(SECTION) < 0) return addSection(documentXml, tags);
  return documentXml.replace(
    SECTION,
    (_section, attributes = "", children = "", change = "") =>
      `<w:sectPr${attributes}>${tags.reduce(setTag, children)}${change}</w:sectPr>`,
  );
}

function setTag(children: string, tag: string): string {
  const name = elementName(tag);
  if (findTag(children, name)) return children.replace(tagPattern(name), () => tag);
  const order = childOrderOf("w:sectPr");
  const later = order.slice(order.indexOf(name) + 1);
  const next = children.search(new RegExp(`<(?:${later.join("|")})[\\s/>]`));
  const place = next < 0 ? children.length : next;
  return children.slice(0, place) + tag + children.slice(place);
}

const tagPattern = (name: string) => new RegExp(`<${name}(?:\\s[^>]*?)?(?:/>|>\\s*</${name}>)`);

function addSection(documentXml: string, tags: readonly string[]): string {
  const end = documentXml.lastIndexOf("</w:body>");
  if (end < 0) throw new Error("The document part has no body");
  const section = `<w:sectPr>${tags.join("")}</w:sectPr>`;
  return documentXml.slice(0, end) + section + documentXml.slice(end);
}
