import type { Mark, Node } from "prosemirror-model";
import type { TrackedChangeInfo } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import { type Change, kindOf, type MarkChange } from "../../../model/paragraph";
import type { TableCell, TableRow } from "../../../model/table";
import { markAttrs } from "../../schema/base/markAttrs";
import { schema } from "../../schema/schema";

// In the file a piece of text, an end or a row can stand in any number of tracked changes. The editing document shows
// the first that brought it and the first that took it away, and whoever settles one of them settles all of its kind.

/** What the editing document shows of the changes around something. */
export type ShownChanges = Readonly<Partial<Record<MarkChange["type"], TrackedChangeInfo>>>;

function shownOf(changes: readonly Change[] = []): ShownChanges {
  const find = (kind: MarkChange["type"]) => changes.find((change) => kindOf(change) === kind);
  const [insertion, deletion] = [find("insertion"), find("deletion")];
  return {
    ...(insertion && { insertion: insertion.info }),
    ...(deletion && { deletion: deletion.info }),
  };
}

/** The same for an end, a row or a page break, as its node has them. */
export function markChangeOf(changes: readonly Change[] | undefined): MarkChange | null {
  const { insertion, deletion } = shownOf(changes);
  if (deletion) return { type: "deletion", info: deletion, ...(insertion && { insertion }) };
  return insertion ? { type: "insertion", info: insertion } : null;
}

export function shownByEnd(change: MarkChange | null | undefined): ShownChanges {
  if (!change) return {};
  const { type, info, insertion } = change;
  return { ...(insertion && { insertion }), [type]: info };
}

/** What a row or a cell shows of its changes. */
export function markChangeOfPart(part: TableRow | TableCell): MarkChange | null {
  const { structuralChange } = part;
  const deletion = part.type === "tableRow" ? part.laterDeletion : undefined;
  // Cells that were merged are shown as they are now.
  if (!structuralChange || structuralChange.type === "tableCellMerge") return null;
  const { type, info } = structuralChange;
  if (deletion) return { type: "deletion", info: deletion, insertion: info };
  return { type: type.endsWith("Insertion") ? "insertion" : "deletion", info };
}

export function shownByMarks({ marks }: Node): ShownChanges {
  const { insertion, deletion } = schema.marks;
  const [added, removed] = [insertion, deletion].map((type) => infoOf(type.isInSet(marks)));
  return { ...(added && { insertion: added }), ...(removed && { deletion: removed }) };
}

function infoOf(mark: Mark | undefined): TrackedChangeInfo | undefined {
  if (!mark) return undefined;
  const { revisionId, author, date } = markAttrs<"insertion" | "deletion">(mark);
  return { id: revisionId, author: author || "Unknown", ...(date && { date }) };
}

/** The changes as read that are still open, and those that came since; the outermost first. */
export function followShown<Known extends Change>(
  asRead: readonly Known[],
  shown: ShownChanges,
  create: (type: MarkChange["type"], info: TrackedChangeInfo) => Known,
): readonly Known[] {
  const before = shownOf(asRead);
  const isOpen = (kind: MarkChange["type"]) =>
    shown[kind] !== undefined && formattingEquals(before[kind], shown[kind]);
  const createIfNew = (kind: MarkChange["type"]) =>
    shown[kind] && !isOpen(kind) ? [create(kind, shown[kind])] : [];
  return [
    ...createIfNew("insertion"),
    ...asRead.filter((change) => isOpen(kindOf(change))),
    ...createIfNew("deletion"),
  ];
}
