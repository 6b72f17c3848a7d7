import type { Node, ResolvedPos } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { TableMap } from "prosemirror-tables";
import type { MarkChange } from "../../../model/paragraph";
import type { EditorCommand } from "../../schema/base/extension";
import { mendEnd } from "../../schema/base/mendJoin";
import { type ParagraphAttrs, paragraphAttrs, tableAttrs } from "../../schema/base/nodeAttrs";
import { takeRowOut } from "../../schema/tables/tableRows";
import { originOf } from "../convert/blockOrigins";
import { changedColumnsOf } from "./changedColumns";
import { SUGGESTION_META } from "./suggestionMode";
import { changeRange, inlineStretches } from "./textRanges";

type Kind = MarkChange["type"];

/** The kind of changes whose text stays, and that whose text goes; a kind that is not named stays open. */
type Decision = Readonly<{ kept: Kind | undefined; removed: Kind | undefined }>;

/** Settles all tracked changes between two positions, or those of one kind only, whoever made them. */
export const resolveChange =
  (from: number, to: number, mode: "accept" | "reject", only?: Kind): EditorCommand =>
  (state, dispatch) => {
    const { insertion, deletion } = state.schema.marks;
    if (!insertion || !deletion) return false;
    // The list of changes may be older than the document.
    const end = Math.min(to, state.doc.content.size);
    if (!dispatch || from >= end) return true;
    const decision = decide(mode, only);
    const tr = state.tr.setMeta(SUGGESTION_META, true);
    const ranges = withColumns(tr.doc, { from, to: end });
    const ends = ranges.flatMap((range) => findChangedEnds(tr.doc, range));
    // Back to front, so that the positions still to come stay valid.
    for (const range of ranges.toReversed()) {
      changeRange(tr, range.from, range.to, (part, start, stop) => {
        if (decision.kept) part.removeMark(start, stop, state.schema.marks[decision.kept]);
        const gone = inlineStretches(part.doc, start, stop).filter(({ node }) =>
          node.marks.some(({ type }) => type.name === decision.removed),
        );
        for (const stretch of gone.toReversed()) part.delete(stretch.from, stretch.to);
      });
    }
    for (const pos of ends.toReversed()) resolveEnd(tr, tr.mapping.map(pos), decision);
    if (tr.docChanged) dispatch(tr);
    return true;
  };

export const acceptChange = (from: number, to: number, only?: Kind) =>
  resolveChange(from, to, "accept", only);
export const rejectChange = (from: number, to: number, only?: Kind) =>
  resolveChange(from, to, "reject", only);

function decide(mode: "accept" | "reject", only: Kind | undefined): Decision {
  const isMeant = (kind: Kind) => !only || kind === only;
  const insertion = isMeant("insertion") ? "insertion" : undefined;
  const deletion = isMeant("deletion") ? "deletion" : undefined;
  return mode === "accept"
    ? { kept: insertion, removed: deletion }
    : { kept: deletion, removed: insertion };
}

type Range = Readonly<{ from: number; to: number }>;

/** The range, and the rest of the columns that came or went with a cell in it, in the order of the text. */
function withColumns(doc: Node, range: Range): Range[] {
  const ranges = [range];
  doc.nodesBetween(range.from, range.to, (node, pos) => {
    const isInside = (from: number, to: number) => range.from <= from && to <= range.to;
    const end = pos + node.nodeSize;
    if (node.type.name === "table" && isInside(pos, end)) return false;
    if (!isCell(node) || !node.attrs.markChange || !isInside(pos, end)) return !node.isTextblock;
    const $cell = doc.resolve(pos);
    const [table, start] = [$cell.node(-1), $cell.start(-1)];
    for (const place of changedColumnsOf(table).get(pos - start) ?? []) {
      const from = start + place;
      const to = from + (table.nodeAt(place)?.nodeSize ?? 0);
      if (!isInside(from, to)) ranges.push({ from, to });
    }
    return false;
  });
  return ranges.sort((a, b) => a.from - b.from);
}

/** The places of the page breaks, rows and cells in a range that were changed, and of paragraphs with such ends. */
function findChangedEnds(doc: Node, { from, to }: Range): number[] {
  const places: number[] = [];
  doc.nodesBetween(from, to, (node, pos) => {
    const isEndInside = pos + node.nodeSize <= to;
    if (isEndInside && node.attrs.markChange) places.push(pos);
    return !node.isTextblock;
  });
  return places;
}

export function resolveEnd(tr: Transaction, pos: number, { kept, removed }: Decision): void {
  const node = tr.doc.nodeAt(pos);
  const markChange: MarkChange | undefined = node?.attrs.markChange;
  if (!node || !markChange) return;
  const { type, insertion } = markChange;
  const isGone = removed === type || (removed === "insertion" && insertion);
  if (!isGone) {
    const left = withoutChange(markChange, kept);
    if (left !== markChange) tr.setNodeAttribute(pos, "markChange", left);
  } else if (node.type.name === "pageBreak") removePageBreak(tr, pos);
  else if (node.type.name === "tableRow") removeRow(tr, tr.doc.resolve(pos));
  else if (isCell(node)) removeCell(tr, tr.doc.resolve(pos));
  else removeEnd(tr, pos, node, removed);
}

/** What is left of it when the changes of one kind are settled. */
function withoutChange(change: MarkChange, kind: Kind | undefined): MarkChange | null {
  const { type, info, insertion } = change;
  if (kind === type) return insertion ? { type: "insertion", info: insertion } : null;
  return kind && insertion ? { type, info } : change;
}

/** What stood on both sides of it may be one paragraph in the file. */
function removePageBreak(tr: Transaction, pos: number): void {
  const { nodeBefore, nodeAfter } = tr.delete(pos, pos + 1).doc.resolve(pos);
  const origin = nodeBefore?.isTextblock && originOf(nodeBefore);
  if (!origin || !nodeAfter?.isTextblock || originOf(nodeAfter) !== origin) return;
  mendEnd(tr.join(pos), nodeAfter, pos - 1);
}

function removeRow(tr: Transaction, $row: ResolvedPos): void {
  const table = $row.parent;
  const tablePos = $row.before();
  if (table.childCount === 1) tr.delete(tablePos, tablePos + table.nodeSize);
  else takeRowOut(tr, { table, tablePos, rowIndex: $row.index() });
}

/** The last cell of a column takes its width along. */
function removeCell(tr: Transaction, $cell: ResolvedPos): void {
  if ($cell.parent.childCount === 1) {
    removeRow(tr, tr.doc.resolve($cell.before()));
    return;
  }
  const [table, tablePos] = [$cell.node(-1), $cell.before(-1)];
  const before = TableMap.get(table);
  const { left } = before.findCell($cell.pos - $cell.start(-1));
  tr.delete($cell.pos, $cell.pos + ($cell.nodeAfter?.nodeSize ?? 0));
  const { width } = TableMap.get(tr.doc.nodeAt(tablePos) ?? table);
  const { columnWidths } = tableAttrs(table);
  if (width === before.width || columnWidths?.length !== before.width) return;
  const widths = columnWidths.toSpliced(left, before.width - width);
  tr.setNodeAttribute(tablePos, "columnWidths", widths);
}

const isCell = ({ type }: Node) => type.name === "tableCell" || type.name === "tableHeader";

/**
 * Without its end, a paragraph goes on with the next one, and looks like that. But where nothing is left of a deleted
 * text, the one before it stays as it is.
 */
function removeEnd(tr: Transaction, pos: number, paragraph: Node, kind: Kind | undefined): void {
  const between = pos + paragraph.nodeSize;
  const next = tr.doc.resolve(between).nodeAfter;
  if (paragraph.content.size === 0 && (next || tr.doc.resolve(pos).nodeBefore)) {
    tr.delete(pos, between);
  } else if (next?.type === paragraph.type) {
    const isLast = kind === "deletion" && next.content.size === 0;
    const look = isLast ? paragraphAttrs(paragraph) : {};
    const { markChange, sectionBreakType, sectionProperties } = paragraphAttrs(next);
    const end = { markChange, sectionBreakType, sectionProperties };
    const attrs = { ...attrsOfJoined(paragraph, next), ...look, ...end };
    tr.join(between).setNodeMarkup(pos, null, attrs);
  } else tr.setNodeAttribute(pos, "markChange", null);
}

/** It also has what both were made of, and their bookmarks. */
function attrsOfJoined(first: Node, second: Node): Partial<ParagraphAttrs> {
  const [one, other] = [paragraphAttrs(first), paragraphAttrs(second)];
  const bookmarks = [...(one.bookmarks ?? []), ...(other.bookmarks ?? [])];
  return {
    ...other,
    bookmarks: bookmarks.length > 0 ? bookmarks : null,
    _origins: [...(one._origins ?? []), ...(other._origins ?? [])],
  };
}
