/*
 * Undoes one change by comparing three states of the analysis: before it, right after it, and now.
 * What the change removed or replaced returns, what it added goes, and what later changes did is
 * kept. Items are compared by identity, so the states must share the objects that no change
 * touched.
 */
import type { BookRecord } from "../../services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../services/records/manuscriptAnalysis";

/** One change of a book's entities. */
export interface BookChange {
  before: BookRecord;
  after: BookRecord;
}

/** Puts back what a change took out of the analysis, whatever else has changed in the book since. */
export function takeBackChange(book: BookRecord, { before, after }: BookChange): BookRecord {
  const now = book.manuscriptAnalysis;
  const old = before.manuscriptAnalysis;
  const changed = after.manuscriptAnalysis;
  // With no analysis in one of the states there is nothing to compare, and the same book is
  // returned.
  if (!now || !old || !changed) return book;
  const { characterAnalysis, worldMap, nlpAnalysis } = now;
  const restored: ManuscriptAnalysis = { ...now };
  // Picks the same list from the three states; an absent list counts as empty.
  const restore = <Item extends { id?: string }>(
    readList: (analysis: ManuscriptAnalysis) => Item[] | undefined,
  ) => restoreList(readList(now) ?? [], readList(old) ?? [], readList(changed) ?? []);

  // A part that the book no longer has is not created again.
  if (characterAnalysis) {
    const characters = restore((analysis) => analysis.characterAnalysis?.characters);
    restored.characterAnalysis = { ...characterAnalysis, characters };
  }
  if (worldMap) {
    restored.worldMap = {
      ...worldMap,
      nodes: restore((analysis) => analysis.worldMap?.nodes),
      details: restoreEntries(
        worldMap.details ?? {},
        old.worldMap?.details ?? {},
        changed.worldMap?.details ?? {},
      ),
    };
  }
  if (nlpAnalysis?.entities) {
    const entities = {
      topPeople: restore((analysis) => analysis.nlpAnalysis?.entities?.topPeople),
      topPlaces: restore((analysis) => analysis.nlpAnalysis?.entities?.topPlaces),
      topOrganizations: restore((analysis) => analysis.nlpAnalysis?.entities?.topOrganizations),
    };
    restored.nlpAnalysis = { ...nlpAnalysis, entities };
  }
  return { ...book, manuscriptAnalysis: restored };
}

function restoreList<Item extends { id?: string }>(
  now: readonly Item[],
  before: readonly Item[],
  after: readonly Item[],
): Item[] {
  // Drops what the change brought in and keeps what came later, which is in neither old list.
  const list = now.filter((item) => before.includes(item) || !after.includes(item));
  // Going upwards lets items return to their old places. After c1 was merged into c2, the new c2
  // is dropped, then c1 goes in at 0 and the old c2 at 1, before Will Turner.
  for (const [index, item] of before.entries()) {
    // An item edited since is another object with the same id, and must not be doubled by its old
    // form.
    const isThere = list.some((one) => one === item || (item.id && one.id === item.id));
    // An item that survived the change but is absent now was removed later, and stays away.
    if (!isThere && !after.includes(item)) list.splice(index, 0, item);
  }
  return list;
}

function restoreEntries<Value>(
  now: Readonly<Record<string, Value>>,
  before: Readonly<Record<string, Value>>,
  after: Readonly<Record<string, Value>>,
): Record<string, Value> {
  // An entry is put back only if the change touched it and nothing has since; a later edit wins.
  const isTaken = (key: string) => before[key] !== after[key] && now[key] === after[key];
  const kept = Object.entries(now).filter(([key]) => !isTaken(key));
  // A key that the change created has no old entry, so it disappears.
  return Object.fromEntries([...kept, ...Object.entries(before).filter(([key]) => isTaken(key))]);
}
