import { definedFields } from "../definedFields";
import type { Relationship } from "../document";
import { oneOf } from "./readProperties";
import { getAttribute, getChildElements, parseXmlDocument } from "./xml";

const TYPES = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";
export const RELATIONSHIP_TYPES = {
  hyperlink: `${TYPES}/hyperlink`,
  header: `${TYPES}/header`,
  footer: `${TYPES}/footer`,
};

/** The relationships of a part by their ids; a damaged or missing part has none. */
export function parseRelationships(text: string | undefined): Map<string, Relationship> {
  const relationships = new Map<string, Relationship>();
  if (!text?.trim()) return relationships;
  const root = parseXmlDocument(text);
  if (!root) console.warn("Failed to parse relationships XML");
  for (const element of getChildElements(root)) {
    if (!element.localName.endsWith("Relationship")) continue;
    const [id, type, target] = ["Id", "Type", "Target"].map((name) =>
      getAttribute(element, null, name),
    );
    if (!id || !type || !target) {
      console.warn("Relationship missing required attributes:", { id, type, target });
      continue;
    }
    const targetMode = parseTargetMode(getAttribute(element, null, "TargetMode"));
    relationships.set(id, definedFields<Relationship>({ id, type, target, targetMode }));
  }
  return relationships;
}

const parseTargetMode = oneOf("External", "Internal");

/** Where a relationship of `part` leads; both are paths in the package. */
export const targetPathOf = (part: string, target: string): string =>
  target.startsWith("/") ? target.slice(1) : part.slice(0, part.lastIndexOf("/") + 1) + target;

/** By the last word of its type: the strict form of the file format has another address before it. */
export const isOfKind = (relationship: Relationship | undefined, kind: string): boolean =>
  relationship?.type.endsWith(`/${kind}`) === true;

export const isExternalHyperlink = (relationship: Relationship): boolean =>
  isOfKind(relationship, "hyperlink") && relationship.targetMode === "External";
