import { definedFields } from "../definedFields";
import type { PropertyChange, TrackedChangeInfo } from "../formatting";
import {
  findChild,
  findChildren,
  getAttribute,
  getLocalName,
  parseNumericAttribute,
  type XmlElement,
  type XmlNode,
} from "./xml";

/** Who made a tracked change and when. */
export function parseTrackedChangeInfo(change: XmlElement): TrackedChangeInfo {
  return definedFields<TrackedChangeInfo>({
    id: Math.max(parseNumericAttribute(change, "w", "id") ?? 0, 0),
    author: trimmedAttribute(change, "author") ?? "Unknown",
    date: trimmedAttribute(change, "date"),
  });
}

export function parsePropertyChangeInfo(change: XmlElement): TrackedChangeInfo {
  return definedFields<TrackedChangeInfo>({
    ...parseTrackedChangeInfo(change),
    rsid: trimmedAttribute(change, "rsid"),
  });
}

const trimmedAttribute = (change: XmlElement, name: string) =>
  getAttribute(change, "w", name)?.trim() || undefined;

/**
 * The tracked changes of a properties element such as `w:rPr`, each in a `w:rPrChange` that holds
 * the properties as they were.
 */
export function parsePropertyChanges<Type extends string, Formatting>(
  properties: XmlElement | undefined,
  type: Type,
  parsePrevious: (properties: XmlElement | undefined) => Formatting | undefined,
  currentFormatting: Formatting | undefined,
): readonly PropertyChange<Type, Formatting>[] | undefined {
  if (!properties) return undefined;
  const changes = findChildren(properties, `${properties.localName}Change`)
    .map((change) =>
      definedFields<PropertyChange<Type, Formatting>>({
        type,
        info: parsePropertyChangeInfo(change),
        previousFormatting: parsePrevious(findChild(change, properties.localName)),
        currentFormatting,
      }),
    )
    .filter((change) => change.previousFormatting || change.currentFormatting);
  return changes.length > 0 ? changes : undefined;
}

const NAMES_IN_DELETIONS = new Map([
  ["delText", "t"],
  ["delInstrText", "instrText"],
]);

/** A copy in which deleted text and field instructions bear the names of ordinary ones. */
export function normalizeDeletionContentElement(node: XmlElement): XmlElement;
export function normalizeDeletionContentElement(node: XmlNode): XmlNode;
export function normalizeDeletionContentElement(node: XmlNode): XmlNode {
  if (node.type !== "element") return node;
  const localName = NAMES_IN_DELETIONS.get(node.localName) ?? node.localName;
  return {
    ...node,
    name: replaceLocalName(node.name, localName),
    localName,
    elements: node.elements.map((child) => normalizeDeletionContentElement(child)),
  };
}

/** `name` with its own prefix before another local name. */
export const replaceLocalName = (name: string, localName: string) =>
  name ? name.slice(0, name.length - getLocalName(name).length) + localName : `w:${localName}`;
