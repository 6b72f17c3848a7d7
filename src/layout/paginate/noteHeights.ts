import type { FlowBlock } from "../flow/flowBlock";
import type { BlockMeasure } from "../measure/blockMeasure";

/** By note id, in pixels. */
export type FootnoteHeights = ReadonlyMap<number, number>;

/** How high the notes are that each line of a block refers to; undefined when there are none. */
export function getNoteHeights(
  block: FlowBlock,
  measure: BlockMeasure | undefined,
  footnoteHeights: FootnoteHeights | undefined,
): readonly number[] | undefined {
  if (!footnoteHeights?.size || measure?.kind !== "paragraph") return undefined;
  const references = findNoteReferences(block, measure);
  if (references.length === 0) return undefined;
  return measure.lines.map((_, index) =>
    references.reduce(
      (sum, { id, line }) => (line === index ? sum + (footnoteHeights.get(id) ?? 0) : sum),
      0,
    ),
  );
}

/** The notes to which a paragraph refers, and the lines on which it does. */
export function findNoteReferences(block: FlowBlock, measure: BlockMeasure | undefined) {
  const references: { id: number; line: number }[] = [];
  if (block.kind !== "paragraph" || measure?.kind !== "paragraph") return references;
  // Runs on every key press, and a paragraph can have thousands of runs.
  for (let index = 0; index < block.runs.length; index++) {
    const run = block.runs[index];
    if (run?.kind !== "text" || run.footnoteRefId === undefined) continue;
    const line = measure.lines.findLastIndex(
      ({ fromRun, fromChar }) => fromRun < index || (fromRun === index && fromChar === 0),
    );
    references.push({ id: run.footnoteRefId, line });
  }
  return references;
}
