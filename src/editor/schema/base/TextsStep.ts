import { Fragment, type Node } from "prosemirror-model";
import { type Mappable, ReplaceStep, Step, StepMap, StepResult } from "prosemirror-transform";
import type { Stretch } from "../../../model/commonStretches";
import { EditsStep } from "./EditsStep";

/** What is to stand in the place of the text from one position to another. */
export type TextEdit = Readonly<{ from: number; to: number; text: string }>;

/**
 * Writes in many places at once, in the order of the text. The new words look like the first letter of the old
 * ones. With a step for each of them the toolkit would copy all the text around it every time.
 */
export class TextsStep extends Step {
  constructor(private readonly edits: readonly TextEdit[]) {
    super();
  }

  apply(doc: Node): StepResult {
    return StepResult.ok(withEdits(doc, 0, this.edits));
  }

  override getMap(): StepMap {
    return new StepMap(this.edits.flatMap(({ from, to, text }) => [from, to - from, text.length]));
  }

  invert(doc: Node): Step {
    let shift = 0;
    return new EditsStep(
      this.edits.map(({ from, to, text }) => {
        const start = from + shift;
        shift += text.length - (to - from);
        return [new ReplaceStep(start, start + text.length, doc.slice(from, to))];
      }),
    );
  }

  map(mapping: Mappable): Step | null {
    const edits = this.edits.flatMap(({ from, to, text }) => {
      const [start, end] = [mapping.mapResult(from, 1), mapping.mapResult(to, -1)];
      return start.deletedAcross && end.deletedAcross
        ? []
        : { from: start.pos, to: Math.max(start.pos, end.pos), text };
    });
    return edits.length > 0 ? new TextsStep(edits) : null;
  }

  toJSON(): object {
    return { stepType: "texts", edits: this.edits };
  }
}

/** `parent` with all edits in its content, which begins at `start`. */
function withEdits(parent: Node, start: number, edits: readonly TextEdit[]): Node {
  let end = start;
  let first = 0;
  const children = parent.children.flatMap((node) => {
    const pos = end;
    end += node.nodeSize;
    while ((edits[first]?.to ?? end) <= pos) first++;
    let last = first;
    while ((edits[last]?.from ?? end) < end) last++;
    const own = edits.slice(first, last);
    if (own.length === 0) return node;
    return node.isLeaf ? (editLeaf(node, pos, own) ?? []) : withEdits(node, pos + 1, own);
  });
  return parent.copy(Fragment.from(children));
}

/** A text, or a tab or the like that was found as text; null when nothing is left of it. */
function editLeaf(node: Node, pos: number, edits: readonly TextEdit[]): Node | null {
  const { text: old = "", nodeSize, marks, type } = node;
  const kept: Stretch[] = [];
  let text = "";
  let at = 0;
  const keepUpTo = (end: number) => {
    if (end > at) kept.push({ before: at, after: text.length, length: end - at });
    text += old.slice(at, end);
  };
  for (const edit of edits) {
    keepUpTo(edit.from - pos);
    // One that began in the text before has its words there.
    if (edit.from >= pos) text += edit.text;
    at = Math.min(edit.to - pos, nodeSize);
  }
  keepUpTo(nodeSize);
  if (!text) return null;
  const edited = type.schema.text(text).mark(marks);
  if (node.isText) sources.set(edited, { node, kept });
  return edited;
}

const sources = new WeakMap<Node, Readonly<{ node: Node; kept: readonly Stretch[] }>>();

/** The text in which such a step has made this one, and what it has left of that. */
export const sourceOfText = (edited: Node) => sources.get(edited);
