import type { Mark, Node } from "prosemirror-model";
import type { MarkChange } from "../../../model/paragraph";
import { remember } from "../../../model/remember";
import { markAttrs } from "../../schema/base/markAttrs";
import { noteMarkOf } from "../../schema/marks/noteNumbers";
import { changedColumnsOf } from "../../state/changes/changedColumns";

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
  /** What the same person did to a row or column as a whole, and so to all that stands in it. */
  let named: readonly string[] = [];
  const add = (change: TrackedChangeEntry, isFirst: boolean) => {
    if (!named.includes(nameOf(change))) addChange(changes, change, isFirst);
  };
  const addInline = (node: Node, from: number, to: number, isFirst: boolean) => {
    for (const mark of node.marks.filter(isChange)) {
      const { author, date, revisionId } = markAttrs<"insertion" | "deletion">(mark);
      const type = mark.type.name === "insertion" ? "insertion" : "deletion";
      add({ type, text: textOf(node), author: author || "", date, from, to, revisionId }, isFirst);
    }
    // What stands in a content control hangs together with the text around it.
    node.forEach((child, offset, index) => {
      const start = index === 0 ? from : from + 1 + offset;
      const end = child === node.lastChild ? to : from + 1 + offset + child.nodeSize;
      addInline(child, start, end, isFirst && index === 0);
    });
  };
  const addBlock = (node: Node, from: number, table?: PlacedTable) => {
    const to = from + node.nodeSize;
    const own = changesOfBlock(node);
    const isWhole = isPartOfTable(node);
    if (isWhole) {
      // A column has one entry, at its first cell.
      const column = table && changedColumnsOf(table.node).get(from - table.start);
      const cells = column?.map((place) => table?.node.nodeAt(place) ?? node) ?? [node];
      const text = cells.map(textOf).join(" ");
      if (cells[0] === node) for (const change of own) add({ ...change, text, from, to }, true);
    }
    const outside = named;
    if (isWhole) named = [...named, ...own.map(nameOf)];
    const inner = node.type.name === "table" ? { node, start: from + 1 } : table;
    node.forEach((child, offset) => {
      const start = from + 1 + offset;
      if (child.isInline) addInline(child, start, start + child.nodeSize, offset === 0);
      else addBlock(child, start, inner);
    });
    named = outside;
    if (isWhole) return;
    const isEmpty = node.content.size === 0;
    for (const change of own) add({ ...change, from: to - 1, to }, isEmpty);
  };
  addBlock(block, 0);
  return changes;
});

/** `start` is where its content starts. */
type PlacedTable = Readonly<{ node: Node; start: number }>;

/** Of a page break, of a whole row or cell or of the end of a paragraph. */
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
export const EMPTY_CELL = "[cell]";

/** What has no letters has a name. */
const NAMES = new Map([
  ["paragraph", "¶"],
  ["pageBreak", PAGE_BREAK],
  ["tableRow", "[row]"],
  ["tableCell", EMPTY_CELL],
  ["tableHeader", EMPTY_CELL],
  ["hardBreak", "↵"],
  ["tab", "→"],
  ["image", "[picture]"],
  ["shape", "[picture]"],
]);

function textOf(node: Node): string {
  if (noteMarkOf(node)) return "[note]";
  const words = isPartOfTable(node)
    ? node.textBetween(0, node.content.size, " ").trim()
    : node.text;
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

/** A row or a cell. */
const isPartOfTable = ({ type }: Node) => /^(row|cell|header_cell)$/.test(type.spec.tableRole);

const nameOf = ({ type, author }: Pick<TrackedChangeEntry, "type" | "author">) =>
  `${type} ${author}`;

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
