import { sum } from "../../model/sum";
import type { FlowBlock } from "../flow/flowBlock";
import { type BorderRoom, NO_ROOM } from "../flow/paragraphBorders";
import { getSpacingAfter, getSpacingBefore } from "../flow/paragraphSpacing";
import { type BlockMeasure, getLinesHeight, type MeasuredLine } from "../measure/blockMeasure";
import type { ParagraphFragment } from "./documentLayout";
import { SEPARATOR_HEIGHT } from "./noteHeights";
import type { Paginator } from "./paginator";

/** So many lines of a paragraph stand together at least, at the foot of a page and at the next head. */
const MIN_LINES_TOGETHER = 2;

/** What a paragraph needs besides its lines. */
export interface ParagraphExtras {
  borderRoom: BorderRoom;
  /** By line, the height of the notes at the foot of the page. */
  noteHeights?: readonly number[];
}

export function layoutParagraph(
  block: FlowBlock,
  measure: BlockMeasure | undefined,
  paginator: Paginator,
  contentWidth: number,
  { borderRoom, noteHeights = [] }: ParagraphExtras = { borderRoom: NO_ROOM },
): void {
  if (measure?.kind !== "paragraph") {
    throw new Error("layoutParagraph: expected paragraph measure");
  }
  const { lines } = measure;
  const place = (fromLine: number, toLine: number) => {
    const height = getLinesHeight(lines, fromLine, toLine);
    const fragment: ParagraphFragment = {
      kind: "paragraph",
      blockId: block.id,
      x: 0,
      y: 0,
      width: contentWidth,
      height,
      pmStart: block.pmStart,
      pmEnd: block.pmEnd,
      fromLine,
      toLine,
      continuesFromPrev: fromLine > 0,
      continuesOnNext: toLine < lines.length,
      ...findTextEnds(block, lines, fromLine, toLine),
    };
    const above = fromLine === 0 ? borderRoom.above : 0;
    const below = toLine === lines.length ? borderRoom.below : 0;
    const spaceBelow = lines[toLine - 1]?.spaceBelow ?? 0;
    const { state } = paginator.addFragment(
      fragment,
      above + height - spaceBelow,
      fromLine > 0 ? 0 : getSpacingBefore(block),
      toLine < lines.length ? 0 : getSpacingAfter(block),
    );
    fragment.y += above;
    state.cursorY += spaceBelow + below;
    const notes = sum(noteHeights.slice(fromLine, toLine));
    if (notes) paginator.reserveNotes(notes + getSeparatorHeight(paginator));
  };

  if (lines.length === 0) place(0, 0);
  let from = 0;
  while (from < lines.length) {
    const spaceAbove =
      from > 0 ? 0 : paginator.getSpaceAbove(getSpacingBefore(block)) + borderRoom.above;
    const room = paginator.getAvailableHeight() - spaceAbove;
    const separatorHeight = getSeparatorHeight(paginator);
    const fitting = countFittingLines(lines, from, room, noteHeights, separatorHeight);
    let to = keepTogether(block, lines.length, from, from + fitting);
    // Text on both sides of a picture is one line.
    if (to > from && (lines[to]?.spaceAbove ?? 0) < 0) to++;
    if (to <= from && paginator.isAtTop()) to = from + Math.max(1, fitting);
    if (to > from) {
      place(from, to);
      from = to;
    }
    if (from < lines.length) paginator.advance();
  }
}

/** How far behind the block's start the text of some lines begins and ends, unless the block does there. */
export const findTextEnds = (
  block: FlowBlock,
  lines: readonly MeasuredLine[],
  fromLine: number,
  toLine: number,
) => ({
  textStart: fromLine > 0 ? getLineStart(block, lines[fromLine]) : undefined,
  textEnd: getLineStart(block, lines[toLine]),
});

function getLineStart(block: FlowBlock, line: MeasuredLine | undefined) {
  const run = block.kind === "paragraph" && line && block.runs[line.fromRun];
  if (!run || run.pmStart === undefined || block.pmStart === undefined) return undefined;
  return run.pmStart + line.fromChar - block.pmStart;
}

function countFittingLines(
  lines: readonly MeasuredLine[],
  from: number,
  room: number,
  noteHeights: readonly number[],
  separatorHeight: number,
): number {
  let bottom = 0;
  let notes = 0;
  let index = from;
  for (let line = lines[index]; line; line = lines[++index]) {
    bottom += line.lineHeight;
    notes += noteHeights[index] ?? 0;
    const taken = notes > 0 ? bottom + notes + separatorHeight : bottom;
    if (taken - (line.spaceBelow ?? 0) > room) break;
  }
  return index - from;
}

/** Only the first notes of a page need a rule above them. */
export const getSeparatorHeight = (paginator: Paginator) =>
  paginator.getCurrentState().page.footnoteReservedHeight ? 0 : SEPARATOR_HEIGHT;

/** Where a paragraph that goes on behind `end` is better broken; `from` when not on this page. */
function keepTogether(block: FlowBlock, lineCount: number, from: number, end: number): number {
  const { keepLines, widowControl = true } = (block.kind === "paragraph" && block.attrs) || {};
  if (end === lineCount) return end;
  if (keepLines) return from;
  if (!widowControl) return end;
  const earlier = Math.min(end, lineCount - MIN_LINES_TOGETHER);
  return from === 0 && earlier < MIN_LINES_TOGETHER ? from : earlier;
}

/** How many lines begin a paragraph together wherever it is broken. */
export function countLinesOfStart(block: FlowBlock, lines: readonly MeasuredLine[]): number {
  let count = 1;
  while (count < lines.length && keepTogether(block, lines.length, 0, count) < count) count++;
  return count;
}
