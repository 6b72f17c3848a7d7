import { getChildElements, parseXml, type XmlElement } from "../../model/read/xml";

/** The element that a text holds. */
export function readElement(text: string, take?: Parameters<typeof parseXml>[1]): XmlElement {
  const [element] = getChildElements(parseXml(text, take));
  if (!element) throw new Error(`No element stands in "${text.slice(0, 80)}".`);
  return element;
}

/**
 * The element that a text holds. Of what stands in it only the children are there, without content of
 * their own: their places are enough, and a long table stays a small tree.
 */
export const readElementParts = (text: string): XmlElement =>
  readElement(text, ({ parent }) => Boolean(parent?.parent));

/**
 * The text of the child `name` of the first element in a text that may hold several; "" when there is
 * none, and undefined when there is more than one.
 */
export function onlyChildText(text: string, name: string): string | undefined {
  const wrapped = `<_>${text}</_>`;
  const isDeep = ({ parent }: XmlElement) => Boolean(parent?.parent?.parent);
  const [element] = getChildElements(getChildElements(parseXml(wrapped, isDeep))[0]);
  const children = getChildElements(element).filter((child) => child.name === name);
  const [child] = children;
  if (!child) return "";
  return children.length === 1 ? wrapped.slice(child.start, child.end) : undefined;
}

/** The start tag of an element as if that were all of it. */
export const startTagAlone = (text: string, { start, contentStart }: XmlElement): string =>
  text.slice(start, contentStart).replace(/\/?>$/, "/>");
