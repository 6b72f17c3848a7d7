import { Fragment, type Node, Slice } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { type Mappable, Step, StepMap, StepResult, Transform } from "prosemirror-transform";
import { type Edits, EditsStep, invertSteps, mapOfEdits } from "./EditsStep";

/**
 * Changes what stands between two positions. `change` does it for one block of the document at a time,
 * in a document of its own, and must leave one block there.
 *
 * Every step of the toolkit copies the list of all blocks, and formatting a book takes a step for
 * each paragraph at least. Here it is one step for all.
 */
export function changeBlocks(
  tr: Transaction,
  from: number,
  to: number,
  change: (part: Transform, from: number, to: number) => void,
): void {
  const blocks: Node[] = [];
  const edits: Step[][] = [];
  const undoing: Step[][] = [];
  let start = 0;
  let end = 0;
  let changedEnd = 0;
  tr.doc.nodesBetween(from, to, (block, pos) => {
    if (blocks.length === 0) changedEnd = start = pos;
    end = pos + block.nodeSize;
    const part = new Transform(tr.doc.copy(Fragment.from(block)));
    change(part, Math.max(from - pos, 0), Math.min(to - pos, block.nodeSize));
    blocks.push(part.doc.child(0));
    if (part.docChanged) {
      edits.push(moveSteps(part.steps, pos));
      undoing.push(moveSteps(invertSteps(part), changedEnd));
    }
    changedEnd += part.doc.content.size;
    return false;
  });
  if (edits.length > 0) {
    tr.step(new BlocksStep({ from: start, to: end }, Fragment.from(blocks), edits, undoing));
  }
}

const moveSteps = (steps: readonly Step[], distance: number) =>
  steps.flatMap((step) => step.map(StepMap.offset(distance)) ?? []);

/** Puts blocks into the place of others. `edits` would make the one of the other. */
class BlocksStep extends Step {
  constructor(
    private readonly range: Readonly<{ from: number; to: number }>,
    private readonly blocks: Fragment,
    private readonly edits: Edits,
    private readonly undoing: Edits,
  ) {
    super();
  }

  apply(doc: Node): StepResult {
    const { from, to } = this.range;
    return StepResult.fromReplace(doc, from, to, new Slice(this.blocks, 0, 0));
  }

  override getMap(): StepMap {
    return mapOfEdits(this.edits);
  }

  /** Undoing gives back the very blocks of before, and so they count as untouched again. */
  invert(doc: Node): Step {
    const { from, to } = this.range;
    const changed = { from, to: from + this.blocks.size };
    return new BlocksStep(changed, doc.slice(from, to).content, this.undoing, this.edits);
  }

  /** Asked for when changes that cannot be undone came later: the blocks here do not have them. */
  map(mapping: Mappable): Step | null {
    return new EditsStep(this.edits).map(mapping);
  }

  toJSON(): object {
    return { stepType: "blocks", ...this.range, blocks: this.blocks.toJSON() };
  }
}
