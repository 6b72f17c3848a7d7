import type { XmlElement } from "../../model/read/xml";
import { elementName } from "../write/childOrder";
import { buildNamespaceDeclarations, IGNORABLE_PREFIXES, NAMESPACES } from "../write/namespaces";
import { type AttributeValues, element } from "../write/xmlText";

/** The start tag of a part's root element. A bracket may stand inside an attribute. */
const ROOT_TAG = /<([A-Za-z_][^\s/>]*)(?:[^"'>]|"[^"]*"|'[^']*')*>/;

export function findRootTag(part: string): Readonly<{ tag: string; name: string }> {
  const [tag = "", name = ""] = ROOT_TAG.exec(part) ?? [];
  return { tag, name };
}

/** The tags of an element, which has no end tag as long as it is empty. */
export function tagsAround(
  {
    start,
    contentStart,
    contentEnd,
    end,
  }: Pick<XmlElement, "contentEnd" | "contentStart" | "end" | "start">,
  text: string,
): readonly [string, string] {
  const tag = text.slice(start, contentStart);
  if (contentEnd < end) return [tag, text.slice(contentEnd, end)];
  return [tag.replace(/\s*\/>$/, ">"), `</${elementName(tag)}>`];
}

/** A part with one more element at the end of its root. */
export function appendToRoot(part: string, name: string, values: AttributeValues): string {
  const { tag, name: rootName } = findRootTag(part);
  // The new element belongs to the namespace of the root, whatever its prefix.
  const child = element(rootName.slice(0, rootName.indexOf(":") + 1) + name, values);
  const end = part.lastIndexOf("</");
  if (!tag.endsWith("/>")) return part.slice(0, end) + child + part.slice(end);
  return part.replace(tag, () => `${tag.slice(0, -"/>".length)}>${child}</${rootName}>`);
}

/**
 * `head`, the start of a part up to its content, with the declarations that `texts` need and it lacks.
 * Older programs may skip what they do not know.
 */
export function declarePrefixes(head: string, texts: readonly string[]): string {
  const { tag } = findRootTag(head);
  const isMissing = (prefix: string) => !tag.includes(`xmlns:${prefix}=`);
  const isUsed = (prefix: string) =>
    texts.some((text) => text.includes(`<${prefix}:`) || text.includes(` ${prefix}:`));
  const prefixes = Object.keys(NAMESPACES).filter((prefix) => isMissing(prefix) && isUsed(prefix));
  if (prefixes.length === 0) return head;

  const ignorable = prefixes.filter((prefix) => IGNORABLE_PREFIXES.includes(prefix)).join(" ");
  const [attribute, names] = /\smc:Ignorable="([^"]*)"/.exec(tag) ?? [];
  if (ignorable && !attribute && isMissing("mc") && !prefixes.includes("mc")) prefixes.push("mc");
  const declared = Object.fromEntries(
    Object.entries(NAMESPACES).filter(([prefix]) => prefixes.includes(prefix)),
  );
  const added = [
    buildNamespaceDeclarations(declared),
    ...(ignorable ? [`mc:Ignorable="${names ? `${names} ` : ""}${ignorable}"`] : []),
  ].join(" ");
  const rest = ignorable && attribute ? tag.replace(attribute, "") : tag;
  return head.replace(tag, () => `${rest.slice(0, -1)} ${added}>`);
}
