import { definedFields } from "./definedFields";
import { rememberPredecessor } from "./source";

/**
 * `old` with the given fields, as a record that takes its place in the file; `old` itself when
 * nothing is different. A field given as undefined goes.
 */
export function updateRecord<Fields extends object>(old: Fields, fields: Partial<Fields>): Fields {
  const updated = { ...old };
  let isSame = true;
  for (const field in fields) {
    const [before, after] = [old[field], fields[field]];
    if (before === after || isSameList(before, after)) continue;
    updated[field] = after as Fields[typeof field];
    isSame = false;
  }
  if (isSame) return old;
  const record = definedFields(updated);
  rememberPredecessor(record, old);
  return record;
}

const isSameList = (a: unknown, b: unknown) =>
  Array.isArray(a) &&
  Array.isArray(b) &&
  a.length === b.length &&
  a.every((item, index) => item === b[index]);
