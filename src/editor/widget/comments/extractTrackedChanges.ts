import type { Mark, Node } from "prosemirror-model";
import { remember } from "../../../model/remember";
import { markAttrs } from "../../schema/base/markAttrs";

export interface TrackedChangeEntry {
  readonly type: "insertion" | "deletion";
  readonly text: string;
  readonly author: string;
  readonly date: string | null;
  readonly from: number;
  readonly to: number;
  readonly revisionId: number;
}

/** The tracked changes in the order of the text, one entry for each stretch without a gap. */
export function extractTrackedChanges(doc: Node): TrackedChangeEntry[] {
  const changes: TrackedChangeEntry[] = [];
  doc.forEach((block, pos) => {
    for (const change of changesIn(block)) {
      changes.push({ ...change, from: change.from + pos, to: change.to + pos });
    }
  });
  return changes;
}

/** Their positions count from the start of the block. */
const changesIn = remember((block: Node): readonly TrackedChangeEntry[] => {
  const changes: TrackedChangeEntry[] = [];
  block.descendants((node, pos) => {
    if (!node.isText) return;
    for (const mark of node.marks.filter(isChange)) {
      const { author, date, revisionId } = markAttrs<"insertion" | "deletion">(mark);
      const type = mark.type.name === "insertion" ? "insertion" : "deletion";
      const from = pos + 1; // behind the start of the block
      const to = from + node.nodeSize;
      const text = node.text ?? "";
      const last = changes.at(-1);
      if (last?.revisionId === revisionId && last.type === type && last.to === from) {
        changes[changes.length - 1] = { ...last, text: last.text + text, to };
      } else changes.push({ type, text, author: author || "", date, from, to, revisionId });
    }
  });
  return changes;
});

const isChange = ({ type }: Mark) => type.name === "insertion" || type.name === "deletion";

/** The entry of a newer list that stands for one of an older list: only its place may be another. */
export function findAgain(
  { type, revisionId, from }: TrackedChangeEntry,
  older: readonly TrackedChangeEntry[],
  newer: readonly TrackedChangeEntry[],
): TrackedChangeEntry | undefined {
  const isOfSameChange = (entry: TrackedChangeEntry) =>
    entry.type === type && entry.revisionId === revisionId;
  const order = older.filter(isOfSameChange).findIndex((entry) => entry.from === from);
  return newer.filter(isOfSameChange)[order];
}
