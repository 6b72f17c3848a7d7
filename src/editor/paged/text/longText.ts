import type { Node } from "prosemirror-model";
import type { EditorState, Selection } from "prosemirror-state";
import { Decoration, DecorationSet, type DirectEditorProps } from "prosemirror-view";
import { renderParagraph } from "./readableText";

// The browser goes through all text that it shows in an editable element at every key press, which
// takes a tenth of a second in a long book. Of a long text it is therefore shown only what stands
// around the selection: as far as a key moves the caret, and a screen reader reads on.

/** Blocks. A shorter text is shown whole. */
const LONG_TEXT = 100;
/** Blocks shown on either side of the caret. Each is compared with the whole text at every key press. */
const REACH = 5;
/** Characters of one paragraph. A shorter one is shown whole. */
const LONG_PARAGRAPH = 20_000;
/** Characters shown of a longer one on either side of the selection. */
const REACH_IN_PARAGRAPH = 2000;

const isLong = (doc: Node) => doc.childCount > LONG_TEXT;

/** What lets a view keep the paragraphs of a long text empty while the selection is far from them. */
export function showNearText(doc: Node): Partial<DirectEditorProps> {
  const far = new WeakSet<Node>();
  const noteFar = ({ children }: Node) => {
    for (const node of children) if (isPlain(node)) far.add(node);
  };
  if (isLong(doc)) noteFar(doc);
  let shownDoc = doc;
  let isOnlySelecting = false;
  return {
    decorations(state) {
      isOnlySelecting = state.doc === shownDoc;
      // The rest of a text has arrived behind its beginning.
      if (state.doc.childCount - shownDoc.childCount > LONG_TEXT) noteFar(state.doc);
      shownDoc = state.doc;
      return markNearBlocks(state);
    },
    nodeViews: {
      paragraph(node, _view, _getPos, decorations) {
        let isNear = decorations.length > 0;
        const isFar = !isNear && far.has(node);
        if (isFar) return { dom: document.createElement("p") };
        return {
          ...renderParagraph(node),
          update(next, { length }) {
            // With a changed text the toolkit would not find its way past so many new elements, and
            // draw again all that follows.
            const isLeft = isOnlySelecting && isNear && length === 0 && isPlain(next);
            if (isLeft) far.add(next);
            isNear = length > 0;
            return !isLeft && next.sameMarkup(node);
          },
        };
      },
    },
  };
}

/** Pictures are always there, since their heights are asked for. */
const isPlain = (node: Node) => node.children.every((child) => child.isText);

/** Marks the blocks that are shown: those around both ends of the selection. */
function markNearBlocks({ doc, selection }: EditorState): DecorationSet {
  const near = new Map<number, readonly Decoration[]>();
  const mark = (first: number, end: number) => {
    let pos = doc.resolve(0).posAtIndex(first);
    for (const node of doc.children.slice(first, end)) {
      const behind = pos + node.nodeSize;
      const block = Decoration.node(pos, behind, { class: "near-selection" });
      near.set(pos, [block, ...markTextIn(node, pos, selection)]);
      pos = behind;
    }
  };
  const markAround = (index: number) => mark(Math.max(0, index - REACH), index + REACH + 1);
  if (isLong(doc)) {
    markAround(selection.$anchor.index(0));
    markAround(selection.$head.index(0));
  } else {
    mark(0, doc.childCount);
  }
  return DecorationSet.create(doc, [...near.values()].flat());
}

/** A whole book can stand in one paragraph: of that, too, only the text around the selection is shown. */
function markTextIn(node: Node, pos: number, { from, to }: Selection): Decoration[] {
  if (!node.isTextblock || node.nodeSize < LONG_PARAGRAPH) return [];
  const [start, end] = [pos + 1, pos + node.nodeSize - 1];
  const clamp = (place: number) => Math.min(Math.max(place, start), end);
  const [nearStart, nearEnd] = [clamp(from - REACH_IN_PARAGRAPH), clamp(to + REACH_IN_PARAGRAPH)];
  return [
    Decoration.inline(start, nearStart, { class: "far-text" }),
    Decoration.inline(nearStart, nearEnd, { class: "near-text" }),
    Decoration.inline(nearEnd, end, { class: "far-text" }),
  ].filter((mark) => mark.from < mark.to);
}
