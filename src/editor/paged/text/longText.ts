import { DOMParser, Fragment, type Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { Decoration, DecorationSet, type DirectEditorProps } from "prosemirror-view";
import { NO_PICTURE } from "../../../model/showPicture";
import { renderImage } from "../../schema/nodes/imageNode";
import { schema } from "../../schema/schema";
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

const NEAR_SELECTION = "near-selection"; // the style sheet shows it

const isLong = (doc: Node) => doc.childCount > LONG_TEXT;

/** What lets a view keep the paragraphs of a long text empty while the selection is far from them. */
export function showNearText(): Partial<DirectEditorProps> {
  let shownDoc: Node | undefined;
  let isOnlySelecting = false;
  return {
    decorations(state) {
      isOnlySelecting = state.doc === shownDoc;
      shownDoc = state.doc;
      return markNearBlocks(state);
    },
    nodeViews: {
      // Nobody sees it here: the browser need not read it.
      image: (node) => renderImage(node, (image) => image.setAttribute("src", NO_PICTURE)),
      paragraph(node, _view, _getPos, decorations) {
        let isNear = decorations.length > 0;
        if (!isNear && isPlain(node)) {
          return {
            dom: document.createElement("p"),
            update: (next, { length }) => length === 0 && isPlain(next),
          };
        }
        let shown = node;
        const { dom, contentDOM } = renderParagraph(node);
        return {
          dom,
          contentDOM,
          update(next, { length }) {
            // With a changed text the toolkit would not find its way past an element that stays behind, and
            // draw again all that follows.
            const isLeft = isOnlySelecting && isNear && length === 0 && isPlain(next);
            isNear = length > 0;
            if (isLeft) return false;
            if (!next.sameMarkup(shown)) takeAttributes(dom, renderParagraph(next).dom);
            shown = next;
            return true;
          },
        };
      },
    },
  };
}

/** The mark of the text near the selection is the toolkit's to set and take away. */
function takeAttributes(element: HTMLElement, { attributes }: HTMLElement): void {
  const isNear = element.classList.contains(NEAR_SELECTION);
  for (const name of element.getAttributeNames()) element.removeAttribute(name);
  for (const { name, value } of attributes) element.setAttribute(name, value);
  element.classList.toggle(NEAR_SELECTION, isNear);
}

/** Pictures are always there, since their heights are asked for. */
const isPlain = (node: Node) => node.children.every((child) => child.isText);

/** Marks the paragraphs that are shown: those in the blocks around both ends of the selection. */
function markNearBlocks({ doc, selection }: EditorState): DecorationSet {
  const near = new Map<number, Decoration>();
  const markBlocks = (blocks: readonly Node[], start: number) => {
    let pos = start;
    for (const { isTextblock, children, nodeSize } of blocks) {
      const end = pos + nodeSize;
      if (isTextblock) near.set(pos, Decoration.node(pos, end, { class: NEAR_SELECTION }));
      else markBlocks(children, pos + 1);
      pos = end;
    }
  };
  const mark = (first: number, end: number) =>
    markBlocks(doc.children.slice(first, end), doc.resolve(0).posAtIndex(first));
  const markAround = (index: number) => mark(Math.max(0, index - REACH), index + REACH + 1);
  if (isLong(doc)) {
    markAround(selection.$anchor.index(0));
    markAround(selection.$head.index(0));
  } else {
    mark(0, doc.childCount);
  }
  return DecorationSet.create(doc, [...near.values()]);
}

/** A selection, and where its last block ends. */
type Place = Readonly<{ from: number; to: number; end: number }>;

export const placeOf = ({ selection: { from, to, $to } }: EditorState): Place => ({
  from,
  to,
  end: $to.end(Math.min(1, $to.depth)), // behind it the rest of a book can arrive
});

/** The place around which a long paragraph is shown now. It stays where it is as long as the caret is near. */
export function movePlace(shown: Place, state: EditorState): Place {
  const now = placeOf(state);
  const moved = { from: shown.from, to: shown.to + now.end - shown.end, end: now.end };
  const distance = Math.max(Math.abs(moved.from - now.from), Math.abs(moved.to - now.to));
  return distance < REACH_IN_PARAGRAPH / 2 ? moved : now;
}

/**
 * The document as a view shows it. A whole book can stand in one paragraph, in thousands of pieces: of
 * that, too, there is only the text around both ends of the selection.
 */
export function hideFarText(doc: Node, place: Place): Node {
  const known = shownDocs.get(doc);
  if (known?.place.from === place.from && known.place.to === place.to) return known.shown;
  let pos = 0;
  const children = doc.children.map((node) => {
    const start = pos + 1;
    pos += node.nodeSize;
    const isLong = node.isTextblock && node.nodeSize >= LONG_PARAGRAPH;
    return isLong ? hideFarTextIn(node, start, place) : node;
  });
  const isWhole = children.every((node, index) => node === doc.child(index));
  const shown = isWhole ? doc : doc.copy(Fragment.from(children));
  shownDocs.set(doc, { place, shown });
  return shown;
}

const shownDocs = new WeakMap<Node, { place: Place; shown: Node }>();

function hideFarTextIn(node: Node, start: number, { from, to }: Place): Node {
  const { content } = node;
  const ends = [from, to].flatMap((pos) => [pos - REACH_IN_PARAGRAPH, pos + REACH_IN_PARAGRAPH]);
  let at = 0;
  const shown = [...ends, Number.POSITIVE_INFINITY].flatMap((end, index) => {
    const pieceStart = at;
    at = Math.min(Math.max(end - start, at), content.size);
    const piece = content.cut(pieceStart, at).content;
    return index % 2 === 0 ? hideText(piece, start + pieceStart) : piece;
  });
  return node.copy(Fragment.from(shown));
}

/** Leaves only the pictures of what stands at `pos`: their heights are asked for. */
function hideText(nodes: readonly Node[], pos: number): Node[] {
  const shown: Node[] = [];
  let hidden: Node[] = [];
  let from = pos;
  const addHidden = (to: number) => {
    shown.push(...(to - from < 2 ? hidden : [standFor(from, to)]));
    hidden = [];
  };
  for (const node of nodes) {
    const end = pos + node.nodeSize;
    if (node.type === schema.nodes.image) {
      addHidden(pos);
      shown.push(node);
      from = end;
    } else hidden.push(node);
    pos = end;
  }
  addHidden(pos);
  return shown;
}

/** The type of a content control that is as long as the text for which it stands. */
const FAR_TEXT = "farText";

const standFor = (from: number, to: number): Node =>
  schema.nodes.sdt.create(
    { sdtType: FAR_TEXT, tag: `${from} ${to}` },
    to - from > 2 ? schema.text(" ".repeat(to - from - 2)) : null,
  );

/** Reads what the browser itself has written into the element, with the text that is not shown. */
export class FarTextParser extends DOMParser {
  constructor(private readonly getDoc: () => Node) {
    super(schema, DOMParser.fromSchema(schema).rules);
  }

  override parse(...args: Parameters<DOMParser["parse"]>): Node {
    return withFarText(super.parse(...args), this.getDoc());
  }
}

const withFarText = (parent: Node, doc: Node): Node =>
  parent.copy(
    Fragment.from(
      parent.children.flatMap((node) => {
        if (node.attrs.sdtType !== FAR_TEXT) return node.isLeaf ? node : withFarText(node, doc);
        const [from, to] = node.attrs.tag.split(" ").map(Number);
        return doc.slice(from, to).content.content;
      }),
    ),
  );
