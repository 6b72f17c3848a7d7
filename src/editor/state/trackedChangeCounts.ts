/*
 * Walks a document once and counts, for each revision id, the nodes with an insertion mark and
 * those with a deletion mark. The two maps share their ids, and an id found in both is taken for a
 * move.
 */
import type { Node } from "prosemirror-model";
import { markAttrs } from "../schema/markAttrs";

/** How many nodes carry each revision. A revision that both inserts and deletes is a move. */
export type TrackedChangeCounts = Readonly<{
  insertionById: ReadonlyMap<number, number>;
  deletionById: ReadonlyMap<number, number>;
}>;

export function buildDocumentTrackedChangeCounts(node: Node): TrackedChangeCounts {
  const insertionById = new Map<number, number>();
  const deletionById = new Map<number, number>();
  // Leads from a mark's name to the map to fill; other marks find none and are skipped.
  const countsByMark = new Map([
    ["insertion", insertionById],
    ["deletion", deletionById],
  ]);
  node.descendants(({ marks }) => {
    for (const mark of marks) {
      const counts = countsByMark.get(mark.type.name);
      if (!counts) continue;
      const id = Number(markAttrs<"insertion" | "deletion">(mark).revisionId);
      // An id that does not convert to a finite number is left out, so NaN never becomes a key.
      if (Number.isFinite(id)) counts.set(id, (counts.get(id) ?? 0) + 1);
    }
  });
  return { insertionById, deletionById };
}

export const NO_CHANGES: TrackedChangeCounts = {
  insertionById: new Map(),
  deletionById: new Map(),
};

export const isMove = ({ insertionById, deletionById }: TrackedChangeCounts, id: number) =>
  insertionById.has(id) && deletionById.has(id);
