/*
 * Builds the link model from a hyperlink element's attributes and from children that the caller
 * has already parsed.
 */
import { definedFields } from "../definedFields";
import type { Relationship } from "../document";
import type { Hyperlink } from "../paragraph";
import { onOffAttribute, textAttribute } from "./readProperties";
import { getAttribute, type XmlElement } from "./xml";

export function parseHyperlink(
  element: XmlElement,
  children: Hyperlink["children"],
  rels: ReadonlyMap<string, Relationship> | undefined,
): Hyperlink {
  // An empty id counts as none.
  const rId = getAttribute(element, "r", "id") || undefined;
  const anchor = textAttribute(element, "anchor");
  // The relationship's target wins over the anchor; without one, the anchor "top" gives the href
  // "#top". A history of false is left out.
  return definedFields<Hyperlink>({
    type: "hyperlink",
    children,
    rId,
    href: rels?.get(rId ?? "")?.target ?? (anchor && `#${anchor}`),
    anchor,
    tooltip: textAttribute(element, "tooltip"),
    target: textAttribute(element, "tgtFrame"),
    history: onOffAttribute(element, "history") || undefined,
    docLocation: textAttribute(element, "docLocation"),
  });
}
