import { DOMSerializer, type Node, type ResolvedPos } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { Decoration, DecorationSet, type NodeViewConstructor } from "prosemirror-view";

// The browser goes through all text that it shows in an editable element at every key press, which
// takes a tenth of a second in a long book. Of a long text it is therefore shown only what stands
// around the selection: as far as a key moves the caret, and a screen reader reads on.

/** Blocks. */
const LONG_TEXT = 100;
/** Blocks shown on either side of the caret. Each is compared with the whole text at every key press. */
const REACH = 5;

const isLong = (doc: Node) => doc.childCount > LONG_TEXT;

/** The class of a view that hides what is not near the selection. */
export const getLengthClass = ({ doc }: EditorState) => (isLong(doc) ? "long-text" : "");

/** Marks the blocks around both ends of the selection. */
export function markNearBlocks({ doc, selection }: EditorState): DecorationSet | null {
  if (!isLong(doc)) return null;
  const near = new Map<number, Decoration>();
  const markAround = ($pos: ResolvedPos) => {
    const first = Math.max(0, $pos.index(0) - REACH);
    let pos = $pos.posAtIndex(first, 0);
    for (const node of doc.children.slice(first, $pos.index(0) + REACH + 1)) {
      const end = pos + node.nodeSize;
      near.set(pos, Decoration.node(pos, end, { class: "near-selection" }));
      pos = end;
    }
  };
  markAround(selection.$anchor);
  markAround(selection.$head);
  return DecorationSet.create(doc, [...near.values()]);
}

/** Leaves the paragraphs of a long text empty until the selection comes near them. */
export function createParagraphView(doc: Node): NodeViewConstructor {
  // Pictures are always there, since their heights are asked for.
  const isPlain = (node: Node) => node.children.every((child) => child.isText);
  const unvisited = new WeakSet(isLong(doc) ? doc.children.filter(isPlain) : []);
  return (node, _view, _getPos, decorations) => {
    const isFar = decorations.length === 0 && unvisited.delete(node);
    if (isFar || !node.type.spec.toDOM) return { dom: document.createElement("p") };
    return DOMSerializer.renderSpec(document, node.type.spec.toDOM(node));
  };
}
