import { Fragment, type Node } from "prosemirror-model";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import type { LayoutSetup } from "./LayoutPipeline";

/** A part of a text from its start: whole blocks, and so many pieces of the paragraph behind them. */
export type Reach = Readonly<{ blocks: number; pieces: number }>;

/** Pieces of text with one look each, that are laid out in a few milliseconds. */
const PIECES_PER_STEP = 2000;

/** Further than `reach` by so many blocks, or by a part of a paragraph that is as long as a book. */
export function reachFurther(doc: Node, { blocks, pieces }: Reach, blockCount: number): Reach {
  const isLong = (index: number, from = 0) => {
    const node = doc.maybeChild(index);
    return node?.isTextblock && node.childCount - from > PIECES_PER_STEP;
  };
  if (isLong(blocks, pieces)) return { blocks, pieces: pieces + PIECES_PER_STEP };
  // What is known of its lines would be lost with others behind it.
  if (pieces > 0) return { blocks: blocks + 1, pieces: 0 };
  let end = blocks + 1;
  while (end < blocks + blockCount && !isLong(end)) end++;
  return { blocks: end, pieces: 0 };
}

/**
 * The beginning of a text as a text of its own, with the setup of its pages: its last section is the one
 * that goes on behind it.
 */
export function takeBeginning(
  doc: Node,
  { blocks, pieces }: Reach,
  setup: LayoutSetup,
): { doc: Node; setup: LayoutSetup } {
  const next = doc.maybeChild(blocks);
  if (!next) return { doc, setup };
  const sectionProperties = findNextSection(doc.children.slice(blocks)) ?? setup.sectionProperties;
  const children = doc.children.slice(0, blocks);
  if (pieces > 0) children.push(next.copy(Fragment.from(next.children.slice(0, pieces))));
  return { doc: doc.copy(Fragment.from(children)), setup: { ...setup, sectionProperties } };
}

/** A section is described in its last paragraph. */
function findNextSection(nodes: readonly Node[]) {
  for (const node of nodes) {
    const section = node.type.name === "paragraph" && paragraphAttrs(node).sectionProperties;
    if (section) return section;
  }
  return undefined;
}
