import { Fragment, type Node, Slice } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { Step, StepMap, StepResult, Transform } from "prosemirror-transform";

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
  const moves: number[] = [];
  let start = 0;
  let end = 0;
  let isChanged = false;
  tr.doc.nodesBetween(from, to, (block, pos) => {
    if (blocks.length === 0) start = pos;
    end = pos + block.nodeSize;
    const part = new Transform(tr.doc.copy(Fragment.from(block)));
    change(part, Math.max(from - pos, 0), Math.min(to - pos, block.nodeSize));
    blocks.push(part.doc.child(0));
    isChanged ||= part.docChanged;
    const map = part.mapping.maps.reduce((all, next) => all.compose(next), StepMap.empty);
    map.forEach((oldStart, oldEnd, newStart, newEnd) => {
      moves.push(pos + oldStart, oldEnd - oldStart, newEnd - newStart);
    });
    return false;
  });
  if (isChanged) {
    tr.step(new BlocksStep({ from: start, to: end }, Fragment.from(blocks), new StepMap(moves)));
  }
}

/** Puts blocks into the place of others. `moves` leads from the positions in these to the new ones. */
class BlocksStep extends Step {
  constructor(
    private readonly range: Readonly<{ from: number; to: number }>,
    private readonly blocks: Fragment,
    private readonly moves: StepMap,
  ) {
    super();
  }

  apply(doc: Node): StepResult {
    const { from, to } = this.range;
    return StepResult.fromReplace(doc, from, to, new Slice(this.blocks, 0, 0));
  }

  override getMap(): StepMap {
    return this.moves;
  }

  /** Undoing gives back the very blocks of before, and so they count as untouched again. */
  invert(doc: Node): Step {
    const { from, to } = this.range;
    const changed = { from, to: from + this.blocks.size };
    return new BlocksStep(changed, doc.slice(from, to).content, this.moves.invert());
  }

  /** Asked for when changes that cannot be undone came later: the blocks here do not have them. */
  map(): null {
    return null;
  }

  toJSON(): object {
    return { stepType: "blocks", ...this.range, blocks: this.blocks.toJSON() };
  }
}
