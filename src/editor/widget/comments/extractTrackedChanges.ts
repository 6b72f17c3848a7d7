import type { Mark, Node } from "prosemirror-model";
import { remember } from "../../../model/remember";
import { markAttrs } from "../../schema/base/markAttrs";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";

export interface TrackedChangeEntry {
  readonly type: "insertion" | "deletion";
  readonly text: string;
  readonly author: string;
  readonly date: string | null;
  readonly from: number;
  readonly to: number;
  readonly revisionId: number;
}

/** The tracked changes in the order of the text, one entry for all that hangs together. */
export function extractTrackedChanges(doc: Node): TrackedChangeEntry[] {
  const changes: TrackedChangeEntry[] = [];
  doc.forEach((block, pos) => {
    for (const change of changesIn(block)) {
      addChange(changes, { ...change, from: change.from + pos, to: change.to + pos });
    }
  });
  return changes;
}

/** Their positions count from the start of the block. */
const changesIn = remember((block: Node): readonly TrackedChangeEntry[] => {
  const changes: TrackedChangeEntry[] = [];
  const addAll = (parent: Node, start: number) => {
    parent.forEach((node, offset) => {
      const from = start + offset;
      const to = from + node.nodeSize;
      if (!node.isInline) return addAll(node, from + 1);
      for (const mark of node.marks.filter(isChange)) {
        const { author, date, revisionId } = markAttrs<"insertion" | "deletion">(mark);
        const type = mark.type.name === "insertion" ? "insertion" : "deletion";
        const text = node.text ?? "";
        addChange(changes, { type, text, author: author || "", date, from, to, revisionId });
      }
    });
    const markChange = parent.type.name === "paragraph" && paragraphAttrs(parent).markChange;
    if (!markChange) return;
    const { id: revisionId, author, date = null } = markChange.info;
    const from = start + parent.content.size;
    addChange(changes, { ...markChange, text: "¶", author, date, from, to: from + 1, revisionId });
  };
  addAll(block, 1);
  return changes;
});

/** What an editor does at one go has several ids in the file, over several paragraphs, too. */
function addChange(changes: TrackedChangeEntry[], change: TrackedChangeEntry): void {
  const { type, author, date, revisionId } = change;
  const index = changes.findLastIndex((one) => one.type === type);
  const last = changes[index];
  // The start of a paragraph lies between its text and the end of the one before it.
  const gap = change.from - (last?.to ?? 0);
  const isContinued =
    last?.author === author &&
    (last.revisionId === revisionId || (date !== null && last.date === date)) &&
    gap <= 1;
  if (!isContinued) changes.push(change);
  else {
    const text = joinTexts(last.text, change.text, gap > 0 ? " " : "");
    changes[index] = { ...last, text, to: change.to };
  }
}

/** The end of a paragraph stands for itself only where nothing else has changed. */
function joinTexts(before: string, after: string, between: string): string {
  if (after === "¶") return before;
  return before === "¶" ? after : `${before}${between}${after}`;
}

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
