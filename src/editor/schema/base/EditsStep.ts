import type { Node } from "prosemirror-model";
import { type Mappable, Step, StepMap, StepResult, Transform } from "prosemirror-transform";

/** Steps for one stretch of the text after the other. Each stretch goes by the positions of before. */
export type Edits = readonly (readonly Step[])[];

/** All edits as one step. */
export class EditsStep extends Step {
  constructor(private readonly edits: Edits) {
    super();
  }

  apply(doc: Node): StepResult {
    const all = new Transform(doc);
    for (const step of this.inOrder()) {
      const { failed } = all.maybeStep(step);
      if (failed) return StepResult.fail(failed);
    }
    return StepResult.ok(all.doc);
  }

  override getMap(): StepMap {
    return mapOfEdits(this.edits);
  }

  invert(doc: Node): Step {
    const all = new Transform(doc);
    for (const step of this.inOrder()) all.step(step);
    return new EditsStep([invertSteps(all)]);
  }

  map(mapping: Mappable): Step | null {
    const edits = this.edits.map((steps) => mapSteps(steps, mapping));
    return edits.some((steps) => steps.length > 0) ? new EditsStep(edits) : null;
  }

  toJSON(): object {
    return { stepType: "edits", steps: this.inOrder().map((step) => step.toJSON()) };
  }

  /** Back to front, so that the positions still to come stay valid. */
  private inOrder = () => this.edits.toReversed().flat();
}

export const invertSteps = ({ steps, docs }: Transform): Step[] =>
  steps.map((step, index) => step.invert(docs[index]!)).toReversed();

export function mapOfEdits(edits: Edits): StepMap {
  const ranges: number[] = [];
  for (const steps of edits) {
    const map = steps.reduce((all, step) => all.compose(step.getMap()), StepMap.empty);
    map.forEach((oldStart, oldEnd, newStart, newEnd) => {
      ranges.push(oldStart, oldEnd - oldStart, newEnd - newStart);
    });
  }
  return new StepMap(ranges);
}

/** Each step goes by the positions that the one before it leaves. */
function mapSteps(steps: readonly Step[], mapping: Mappable): Step[] {
  let before = StepMap.empty;
  let after = StepMap.empty;
  return steps.flatMap((step) => {
    const mapped = step.map(before.invert())?.map(mapping)?.map(after);
    before = before.compose(step.getMap());
    if (!mapped) return [];
    after = after.compose(mapped.getMap());
    return [mapped];
  });
}
