import { Fragment, type Node, Slice } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { Step, StepResult, Transform } from "prosemirror-transform";

/**
 * Changes attributes and marks between two positions. `format` does it for one block of the
 * document at a time, in a document of its own, and must leave every position where it is.
 *
 * Every step of the toolkit copies the list of all blocks, and formatting a book takes a step for
 * each paragraph at least. Here it is one step for all.
 */
export function formatRange(
  tr: Transaction,
  from: number,
  to: number,
  format: (part: Transform, from: number, to: number) => void,
): void {
  const blocks: Node[] = [];
  let start = 0;
  let isChanged = false;
  tr.doc.nodesBetween(from, to, (block, pos) => {
    if (blocks.length === 0) start = pos;
    const part = new Transform(tr.doc.copy(Fragment.from(block)));
    format(part, Math.max(from - pos, 0), Math.min(to - pos, block.nodeSize));
    blocks.push(part.doc.child(0));
    isChanged ||= part.docChanged;
    return false;
  });
  if (isChanged) tr.step(new FormatStep(start, Fragment.from(blocks)));
}

/** Puts blocks into the place of as many others that differ in nothing but their formatting. */
class FormatStep extends Step {
  constructor(
    private readonly from: number,
    private readonly blocks: Fragment,
  ) {
    super();
  }

  apply(doc: Node): StepResult {
    const { from, blocks } = this;
    return StepResult.fromReplace(doc, from, from + blocks.size, new Slice(blocks, 0, 0));
  }

  /** Undoing gives back the very blocks of before, and so they count as untouched again. */
  invert(doc: Node): Step {
    const { from, blocks } = this;
    return new FormatStep(from, doc.slice(from, from + blocks.size).content);
  }

  /** Asked for when changes that cannot be undone came later: the blocks here do not have them. */
  map(): null {
    return null;
  }

  toJSON(): object {
    return { stepType: "format", from: this.from, blocks: this.blocks.toJSON() };
  }
}
