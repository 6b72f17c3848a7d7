import type { Comment } from "../../model/document";

/** Readers take ids as signed numbers of 32 bits. */
const isSmall = (id: number) => id < 2 ** 31;

/**
 * Gives records whose id is too large a small free one, equal ids the same. `texts` are the parts that
 * share these ids: one that stands there stays, since it has other mentions that stay too. `comments`
 * may have small ids that no text has yet.
 */
export function createSmallIds(
  texts: readonly string[],
  comments: readonly Comment[] = [],
): (record: object) => object {
  const smallIds = new Map<number, number>();
  let used: ReadonlySet<number> | undefined;
  let last = 0;
  const makeSmall = (large: number): number => {
    if (isSmall(large)) return large;
    used ??= new Set([...texts.flatMap(findIds), ...comments.map(({ id }) => id).filter(isSmall)]);
    if (used.has(large)) return large;
    let id = smallIds.get(large);
    if (id === undefined) {
      do last++;
      while (used.has(last));
      id = last;
      smallIds.set(large, id);
    }
    return id;
  };
  return (record) => {
    if (!("id" in record) || typeof record.id !== "number") return record;
    const id = makeSmall(record.id);
    if (id === record.id) return record;
    const parentId = "parentId" in record ? record.parentId : undefined;
    return {
      ...record,
      id,
      ...(typeof parentId === "number" && { parentId: makeSmall(parentId) }),
    };
  };
}

// Searched by hand: a book is megabytes long, and this happens while the author writes.
function findIds(text: string): number[] {
  const start = ' w:id="';
  const ids: number[] = [];
  for (let at = text.indexOf(start); at >= 0; at = text.indexOf(start, at + 1)) {
    ids.push(Number.parseInt(text.slice(at + start.length, at + start.length + 20), 10));
  }
  return ids;
}
