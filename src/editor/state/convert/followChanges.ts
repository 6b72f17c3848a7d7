import { anyFields } from "../../../model/definedFields";
import { formattingEquals } from "../../../model/formattingEquals";

/**
 * `source` with what the author changed: the fields in which `after` differs from `before` follow
 * `after`, all others stay. A field that is gone takes the value that `off` has for it.
 */
export function followChanges<Fields extends object>(
  source: Fields | undefined,
  before: Fields,
  after: Fields,
  off: Partial<Fields> = {},
): Fields | undefined {
  const followed: Partial<Fields> = {};
  for (const field in { ...before, ...after }) {
    if (!formattingEquals(before[field], after[field])) {
      followed[field] = after[field] ?? off[field];
    }
  }
  return Object.keys(followed).length > 0
    ? anyFields({ ...source, ...followed } as Fields)
    : source;
}

/** Of the changes that made `updated` of `source`, those to what is `given` anyway need not be said. */
export function leaveGiven<Fields extends object>(
  source: Fields | undefined,
  updated: Fields | undefined,
  given: Fields,
): Fields | undefined {
  if (!updated || updated === source) return updated;
  const said = { ...updated };
  for (const field in given) {
    const isChanged = !formattingEquals(updated[field], source?.[field]);
    if (isChanged && formattingEquals(updated[field], given[field])) delete said[field];
  }
  return anyFields(said);
}
