import type { Node } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";

// The beginning of a long text is on the screen before the rest has been read. That the rest arrives is
// no edit: nothing in it is mended or marked as new, undo passes over it, and there is nothing to save.

const ARRIVAL = "arrivingText";

/** By a text to which its rest has come, the text before that. */
const versions = new WeakMap<Node, Node>();

/** Puts what has arrived behind the text. */
export function addArrivingText({ tr, doc }: EditorState, nodes: readonly Node[]): Transaction {
  tr.insert(doc.content.size, nodes).setMeta(ARRIVAL, true).setMeta("addToHistory", false);
  versions.set(tr.doc, versionOf(doc));
  return tr;
}

export const isArrival = (transaction: Transaction): boolean =>
  transaction.getMeta(ARRIVAL) === true;

/** The same object until the author changes the text. */
export const versionOf = (doc: Node): Node => versions.get(doc) ?? doc;
