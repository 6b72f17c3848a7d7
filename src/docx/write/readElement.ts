/*
 * Parses a text and returns its first top-level element, or throws with the text's first 80
 * characters when there is none.
 */
import { getChildElements, parseXml, type XmlElement } from "../../model/read/xml";

/** The element that a text holds. */
export function readElement(text: string, take?: Parameters<typeof parseXml>[1]): XmlElement {
  const [element] = getChildElements(parseXml(text, take));
  if (!element) throw new Error(`No element stands in "${text.slice(0, 80)}".`);
  return element;
}
