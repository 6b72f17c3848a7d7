import { escapeRegExp } from "../../model/escapeRegExp";
import { findElements, findTags } from "../../model/read/findElements";
import type { XmlElement } from "../../model/read/xml";
import { elementName } from "../write/childOrder";
import { buildNamespaceDeclarations, IGNORABLE_PREFIXES, NAMESPACES } from "../write/namespaces";
import { type AttributeValues, element } from "../write/xmlText";

/** The start tag of a part's root element, which need not end in `part`. */
export function findRootTag(part: string): Readonly<{ tag: string; name: string; start: number }> {
  const { value } = findTags(part).next();
  if (!value) return { tag: "", name: "", start: 0 };
  return { tag: part.slice(value.start, value.end), name: value.name, start: value.start };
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
  return [`${withoutEnd(tag)}>`, `</${elementName(tag)}>`];
}

/** A start tag without the bracket that ends it. */
export const withoutEnd = (tag: string) => tag.slice(0, tag.endsWith("/>") ? -2 : -1).trimEnd();

/** A part with more elements of one name at the end of its root. */
export function appendToRoot(
  part: string,
  name: string,
  values: readonly AttributeValues[],
): string {
  const { name: rootName } = findRootTag(part);
  // The new elements belong to the namespace of the root, whatever its prefix.
  const prefix = rootName.slice(0, rootName.indexOf(":") + 1);
  return appendText(part, values.map((one) => element(prefix + name, one)).join(""));
}

/** A part with `xml` at the end of its root. */
export function appendText(part: string, xml: string): string {
  const [root] = findElements(part, new RegExp(escapeRegExp(findRootTag(part).name)));
  if (!root) return part;
  const [startTag, endTag] = tagsAround(root, part);
  const content = part.slice(root.contentStart, root.contentEnd);
  return part.slice(0, root.start) + startTag + content + xml + endTag + part.slice(root.end);
}

/**
 * `head`, the start of a part up to its content, with the declarations that `texts` need and it lacks.
 * Older programs may skip what they do not know.
 */
export function declarePrefixes(head: string, texts: readonly string[]): string {
  const { tag, start } = findRootTag(head);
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
  return `${head.slice(0, start)}${rest.slice(0, -1)} ${added}>${head.slice(start + tag.length)}`;
}
