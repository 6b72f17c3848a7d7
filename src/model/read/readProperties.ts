import type { Theme } from "../theme";
import { getAttribute, parseBooleanElement, parseNumericAttribute, type XmlElement } from "./xml";

/** Answers undefined for nothing, and null where nothing still makes the whole record count as given. */
type Read<Value> = (element: XmlElement, theme?: Theme) => Value | null | undefined;

/** By the local name of a child element: the field it fills and how, or how it fills several at once. */
export type PropertyTable<Properties> = Readonly<
  Record<
    string,
    | Read<Properties>
    | {
        [Field in keyof Properties]-?: readonly [field: Field, read: Read<Properties[Field]>];
      }[keyof Properties]
  >
>;

/**
 * Makes the reader of a properties element, which answers undefined when no child says anything.
 * Of several children of one name only the first counts. A book has a hundred thousand of these
 * elements, so the children are walked once instead of searched for every field.
 */
export function propertyReader<Properties extends object>(table: PropertyTable<Properties>) {
  const readers = new Map(
    Object.entries(table).map(([name, entry]) => {
      const [field, read] = typeof entry === "function" ? [null, entry] : entry;
      return [name, { field, read }];
    }),
  );
  return (parent: XmlElement | undefined, theme?: Theme): Properties | undefined => {
    if (!parent) return undefined;
    const properties: Record<PropertyKey, unknown> = {};
    const seen = new Set<string>();
    let isGiven = false;
    for (const child of parent.elements) {
      const reader = child.type === "element" && readers.get(child.localName);
      if (!reader || seen.has(child.localName)) continue;
      seen.add(child.localName);

      const value = reader.read(child, theme);
      if (value === undefined) continue;
      isGiven = true;
      if (reader.field === null) Object.assign(properties, value);
      else if (value !== null) properties[reader.field] = value;
    }
    return isGiven ? (properties as Properties) : undefined;
  };
}

export const textAttribute = (element: XmlElement | undefined, name: string) =>
  getAttribute(element, "w", name) || undefined;

const TWIPS_PER_POINT = 20;
const POINTS_PER_UNIT = new Map([
  ["pt", 1],
  ["in", 72],
  ["cm", 72 / 2.54],
  ["mm", 72 / 25.4],
  ["pc", 12],
  ["pi", 12],
]);

/** Some programs write a length with its unit, such as "612pt": that gives `partsOfPoint`, or twips. */
export function integerAttribute(
  element: XmlElement | undefined,
  name: string,
  partsOfPoint = TWIPS_PER_POINT,
): number | undefined {
  const value = parseNumericAttribute(element, "w", name);
  if (value === undefined) return undefined;
  const points = parsePoints(textAttribute(element, name));
  return points === undefined ? value : Math.round(points * partsOfPoint);
}

/** The points of a length with its unit; undefined for anything else. */
export function parsePoints(text = ""): number | undefined {
  const points = POINTS_PER_UNIT.get(text.slice(-2));
  return points && Number.parseFloat(text) * points;
}

export function onOffAttribute(element: XmlElement, name: string): boolean | undefined {
  const value = textAttribute(element, name);
  return value === undefined ? undefined : value === "1" || value === "true";
}

export const textValue = (element: XmlElement | undefined) => textAttribute(element, "val");
export const integerValue = (element: XmlElement | undefined) => integerAttribute(element, "val");
export const halfPointsValue = (element: XmlElement | undefined) =>
  integerAttribute(element, "val", 2);
export const onOffValue = (element: XmlElement) => parseBooleanElement(element);
/** For flags that are true or absent. */
export const onValue = (element: XmlElement) => parseBooleanElement(element) || undefined;

/** Makes the reader of an enumeration: a text that is not among `values` counts as missing. */
export const oneOf =
  <Value extends string>(...values: readonly Value[]) =>
  (text: string | undefined): Value | undefined =>
    values.find((value) => value === text);

/** Reads the value of an element with the reader of an attribute's text. */
export const valueBy =
  <Value>(read: (text: string | undefined) => Value) =>
  (element: XmlElement | undefined): Value =>
    read(textValue(element));

/** Makes an element count as given even when `read` finds nothing in it. */
export const evenIfEmpty =
  <Value>(read: Read<Value>): Read<Value> =>
  (element, theme) =>
    read(element, theme) ?? null;
