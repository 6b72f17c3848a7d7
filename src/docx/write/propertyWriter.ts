import type { PropertyTable } from "../../model/read/readProperties";
import { elementOfFlag, elementOfValue } from "./xmlText";

/**
 * Makes the writer of what `table` reads, in its order. A flag, a number or a text is an element of its
 * own; `others` write the elements that hold more, or not every value.
 */
export function propertyWriter<Properties extends object>(
  table: PropertyTable<Properties>,
  others: Readonly<Record<string, (properties: Properties) => string>>,
): (properties: Properties) => string {
  const writers = Object.entries(table).map(([name, entry]) => {
    const [field] = typeof entry === "function" ? [] : entry;
    return (
      others[name] ??
      ((properties: Properties) => elementOf(`w:${name}`, field && properties[field]))
    );
  });
  return (properties) => writers.map((write) => write(properties)).join("");
}

function elementOf(name: string, value: unknown): string {
  if (typeof value === "boolean") return elementOfFlag(name, value);
  return value == null ? "" : elementOfValue(name, String(value));
}
