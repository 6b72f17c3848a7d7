import type { Mark, Node } from "prosemirror-model";
import type { MarkChange } from "../../../model/paragraph";
import { remember } from "../../../model/remember";
import { markAttrs } from "../../schema/base/markAttrs";
import { noteMarkOf } from "../../schema/marks/noteNumbers";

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
      const isFirst = change.from <= 1;
      addChange(changes, { ...change, from: change.from + pos, to: change.to + pos }, isFirst);
    }
  });
  return changes;
}

/** Their positions count from the start of the block. */
const changesIn = remember((block: Node): readonly TrackedChangeEntry[] => {
  const changes: TrackedChangeEntry[] = [];
  const addAll = (node: Node, from: number, isFirst: boolean) => {
    const to = from + node.nodeSize;
    for (const mark of node.marks.filter(isChange)) {
      const { author, date, revisionId } = markAttrs<"insertion" | "deletion">(mark);
      const type = mark.type.name === "insertion" ? "insertion" : "deletion";
      const change = { type, text: textOf(node), author: author || "", date, revisionId } as const;
      addChange(changes, { ...change, from, to }, isFirst);
    }
    if (node.isInline) return;
    const own = changesOfBlock(node);
    const isRow = node.type.name === "tableRow";
    if (isRow) for (const change of own) addChange(changes, { ...change, from, to }, true);
    node.forEach((child, offset) => addAll(child, from + 1 + offset, offset === 0));
    if (isRow) return;
    const isEmpty = node.content.size === 0;
    for (const change of own) addChange(changes, { ...change, from: to - 1, to }, isEmpty);
  };
  addAll(block, 0, false);
  return changes;
});

/** Of a page break, of a whole row or of the end of a paragraph. */
function changesOfBlock(node: Node): Omit<TrackedChangeEntry, "from" | "to">[] {
  const markChange: MarkChange | null | undefined = node.attrs.markChange;
  if (!markChange) return [];
  const { insertion } = markChange;
  const changes: Pick<MarkChange, "type" | "info">[] = insertion
    ? [{ type: "insertion", info: insertion }, markChange]
    : [markChange];
  return changes.map(({ type, info: { id: revisionId, author, date = null } }) => {
    return { type, text: textOf(node), author, date, revisionId };
  });
}

/** A page break is not painted. */
export const PAGE_BREAK = "[page break]";

/** What has no letters has a name. */
const NAMES = new Map([
  ["paragraph", "¶"],
  ["pageBreak", PAGE_BREAK],
  ["tableRow", "[row]"],
  ["hardBreak", "↵"],
  ["tab", "→"],
  ["image", "[picture]"],
  ["shape", "[picture]"],
]);

function textOf(node: Node): string {
  if (noteMarkOf(node)) return "[note]";
  const isRow = node.type.name === "tableRow";
  const words = isRow ? node.textBetween(0, node.content.size, " ").trim() : node.text;
  return words || NAMES.get(node.type.name) || "";
}

/**
 * What an editor does at one go has several ids in the file, over several paragraphs, too. `isFirst` says that
 * the change begins its paragraph, or is a whole row.
 */
function addChange(
  changes: TrackedChangeEntry[],
  change: TrackedChangeEntry,
  isFirst: boolean,
): void {
  const { type, author, date, revisionId } = change;
  const index = changes.findLastIndex((one) => one.type === type && one.author === author);
  const last = changes[index];
  // What a row holds is named with it.
  if (last && change.to <= last.to) return;
  // Without dates, as in files from which names were removed, only whole paragraphs hang together.
  const isOfParagraph = isFirst || change.text === "¶";
  const isContinued =
    last &&
    (last.revisionId === revisionId || (last.date === date && (date !== null || isOfParagraph))) &&
    // The start of a paragraph lies between its text and the end of the one before it.
    change.from - last.to <= Number(isFirst);
  if (!isContinued) changes.push(change);
  else {
    const text = joinTexts(last.text, change.text, isFirst ? " " : "");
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
