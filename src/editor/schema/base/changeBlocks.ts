import { Fragment, type Node, Slice } from "prosemirror-model";
import {
  AttrStep,
  type Mappable,
  Step,
  StepMap,
  StepResult,
  Transform,
} from "prosemirror-transform";
import { type Edits, EditsStep, invertSteps, mapOfEdits } from "./EditsStep";

type Change = (part: Transform, from: number, to: number) => void;

/**
 * Changes what stands between two positions. `change` does it for one block of the document at a time,
 * in a document of its own, and must leave one block there.
 *
 * Every step of the toolkit copies the list of all blocks, and formatting a book takes a step for
 * each paragraph at least. Here it is one step for all.
 */
export function changeBlocks(tr: Transform, from: number, to: number, change: Change): void {
  const blocks: Node[] = [];
  const edits: Step[][] = [];
  const undoing: (() => Step[])[] = [];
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
      const place = changedEnd;
      undoing.push(() => moveSteps(invertSteps(part), place));
    }
    changedEnd += part.doc.content.size;
    return false;
  });
  if (edits.length > 0) {
    tr.step(createStep({ from: start, to: end }, blocks, edits, undoing));
  }
}

const moveSteps = (steps: readonly Step[], distance: number) =>
  steps.flatMap((step) => step.map(StepMap.offset(distance)) ?? []);

/** Pieces of text, each with a look of its own. */
const MANY_PIECES = 200;

export const isLongParagraph = ({ isTextblock, childCount }: Node) =>
  isTextblock && childCount > MANY_PIECES;

/**
 * Like `changeBlocks`, for changes of text and of the ends of paragraphs. Of a paragraph as long as a book
 * `change` gets one part after the other: each step would copy the list of all its pieces as well.
 */
export const changeText = (tr: Transform, from: number, to: number, change: Change): void =>
  changeBlocks(tr, from, to, (part, start, end) => {
    const block = part.doc.child(0);
    if (isLongParagraph(block)) changeParts(part, block, { from: start, to: end }, change);
    else change(part, start, end);
  });

function changeParts(
  whole: Transform,
  paragraph: Node,
  { from, to }: Readonly<{ from: number; to: number }>,
  change: Change,
): void {
  const { children, childCount } = paragraph;
  const changed: Node[] = [];
  const edits: Step[][] = [];
  const undoing: (() => Step[])[] = [];
  let { attrs } = paragraph;
  let [before, after] = [0, 0]; // of the length of the parts so far
  for (let index = 0; index < childCount; index += MANY_PIECES) {
    const text = Fragment.from(children.slice(index, index + MANY_PIECES));
    const part = new Transform(whole.doc.copy(Fragment.from(paragraph.copy(text))));
    const isLast = index + MANY_PIECES >= childCount;
    const start = Math.max(from - before, 1);
    const end = Math.min(to - before, text.size + (isLast ? 2 : 1));
    if (start < end) change(part, start, end);
    const result = part.doc.child(0);
    changed.push(...result.children);
    if (isLast) attrs = result.attrs;
    if (part.docChanged) {
      edits.push(moveInParagraph(part.steps, before));
      const place = after;
      undoing.push(() => moveInParagraph(invertSteps(part), place));
    }
    before += text.size;
    after += result.content.size;
  }
  if (edits.length === 0) return;
  const block =
    attrs === paragraph.attrs
      ? paragraph.copy(Fragment.from(changed))
      : paragraph.type.create(attrs, changed);
  const range = { from: 0, to: paragraph.nodeSize };
  whole.step(createStep(range, [block], edits, undoing));
}

/** What is set on the paragraph itself stays where it is. */
const moveInParagraph = (steps: readonly Step[], distance: number) =>
  steps.flatMap((step) => (step instanceof AttrStep ? step : moveSteps([step], distance)));

type Range = Readonly<{ from: number; to: number }>;

const createStep = (
  range: Range,
  blocks: readonly Node[],
  edits: Edits,
  undoing: readonly (() => Step[])[],
): Step =>
  new BlocksStep(range, Fragment.from(blocks), mapOfEdits(edits), {
    makeEdits: () => edits,
    makeUndoing: () => undoing.map((makeSteps) => makeSteps()),
  });

/** What would make the blocks of the old ones, and these of the new ones. Hardly ever asked for. */
type Ways = Readonly<{ makeEdits: () => Edits; makeUndoing: () => Edits }>;

/** Puts blocks into the place of others. */
class BlocksStep extends Step {
  constructor(
    private readonly range: Range,
    private readonly blocks: Fragment,
    private readonly positions: StepMap,
    private readonly ways: Ways,
  ) {
    super();
  }

  apply(doc: Node): StepResult {
    const { from, to } = this.range;
    return StepResult.fromReplace(doc, from, to, new Slice(this.blocks, 0, 0));
  }

  override getMap(): StepMap {
    return this.positions;
  }

  /** Undoing gives back the very blocks of before, and so they count as untouched again. */
  invert(doc: Node): Step {
    const { from, to } = this.range;
    const changed = { from, to: from + this.blocks.size };
    const { makeEdits, makeUndoing } = this.ways;
    return new BlocksStep(changed, doc.slice(from, to).content, this.positions.invert(), {
      makeEdits: makeUndoing,
      makeUndoing: makeEdits,
    });
  }

  /** Asked for when changes that cannot be undone came later: the blocks here do not have them. */
  map(mapping: Mappable): Step | null {
    return new EditsStep(this.ways.makeEdits()).map(mapping);
  }

  toJSON(): object {
    return { stepType: "blocks", ...this.range, blocks: this.blocks.toJSON() };
  }
}
