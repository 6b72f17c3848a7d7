/**
 * `old` with the given fields; `old` itself when nothing is different, so that it counts as untouched. A
 * field given as undefined goes.
 */
export function updateRecord<Fields extends object>(old: Fields, fields: Partial<Fields>): Fields {
  const updated = { ...old };
  let isSame = true;
  for (const field in fields) {
    const [before, after] = [old[field], fields[field]];
    if (before === after || isSameList(before, after)) continue;
    isSame = false;
    if (after === undefined) delete updated[field];
    else updated[field] = after as Fields[typeof field];
  }
  return isSame ? old : updated;
}

const isSameList = (a: unknown, b: unknown) =>
  Array.isArray(a) &&
  Array.isArray(b) &&
  a.length === b.length &&
  a.every((item, index) => item === b[index]);
