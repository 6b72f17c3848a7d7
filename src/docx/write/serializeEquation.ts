import type { MathEquation } from "../../model/paragraph";
import { parseXmlDocument, prefixesIn } from "../../model/read/xml";
import { NAMESPACES } from "./namespaces";
import { serializeTextContent } from "./serializeRunContent";

/**
 * An equation as it was read. Text that is none, or that uses names unknown here, would make the whole
 * part unreadable: of that only the plain text stays.
 */
export function serializeEquation({ ommlXml, plainText }: MathEquation): string {
  if (!ommlXml || isEquation(ommlXml)) return ommlXml;
  return plainText ? `<w:r>${serializeTextContent({ type: "text", text: plainText })}</w:r>` : "";
}

function isEquation(xml: string): boolean {
  const element = parseXmlDocument(xml);
  if (!element || !/^oMath(Para)?$/.test(element.localName)) return false;
  return [...prefixesIn(element)].every(
    (prefix) =>
      prefix === "xml" ||
      prefix === "xmlns" ||
      Object.hasOwn(NAMESPACES, prefix) ||
      xml.includes(`xmlns:${prefix}=`),
  );
}
