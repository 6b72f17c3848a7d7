import type { FlowBlock } from "../flow/flowBlock";
import type { BlockMeasure, MeasuredLine } from "../measure/blockMeasure";

/** By note id, in pixels. */
export type FootnoteHeights = ReadonlyMap<number, number>;

/** Pixels for the rule above the notes of a page, with the space around it, as in print. */
export const SEPARATOR_HEIGHT = 8.2;

/** How high the notes are that each line of a block refers to; undefined when there are none. */
export function getNoteHeights(
  block: FlowBlock,
  measure: BlockMeasure | undefined,
  footnoteHeights: FootnoteHeights | undefined,
): readonly number[] | undefined {
  if (!footnoteHeights?.size || measure?.kind !== "paragraph") return undefined;
  const references = findNoteReferences(block, measure);
  if (references.length === 0) return undefined;
  const heights = measure.lines.map(() => 0);
  for (const { id, line } of references) heights[line]! += footnoteHeights.get(id) ?? 0;
  return heights;
}

/** The notes to which a paragraph refers, and the lines on which it does. */
export function findNoteReferences(block: FlowBlock, measure: BlockMeasure | undefined) {
  const references: { id: number; line: number }[] = [];
  if (block.kind !== "paragraph" || measure?.kind !== "paragraph") return references;
  // Runs on every key press, and a paragraph can have thousands of runs and lines.
  let line = 0;
  for (let index = 0; index < block.runs.length; index++) {
    const run = block.runs[index];
    if (run?.kind !== "text" || run.footnoteRefId === undefined) continue;
    while (beginsBefore(measure.lines[line + 1], index)) line++;
    references.push({ id: run.footnoteRefId, line });
  }
  return references;
}

const beginsBefore = (line: MeasuredLine | undefined, run: number) =>
  line !== undefined && (line.fromRun < run || (line.fromRun === run && line.fromChar === 0));
