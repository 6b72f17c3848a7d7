import { isObject } from "./isRecord";

/**
 * Whether two records say the same. A field that is absent in one of them makes a difference, even
 * where the other one only says "off".
 */
export function formattingEquals(first: unknown, second: unknown): boolean {
  if (first === second) return true;
  if (!isObject(first) || !isObject(second)) return false;
  const fields = Object.keys(first);
  return (
    fields.length === Object.keys(second).length &&
    fields.every((field) => field in second && formattingEquals(first[field], second[field]))
  );
}
