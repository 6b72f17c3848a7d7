import { Fragment, type Node, Slice } from "prosemirror-model";

/** What is copied, without the words, rows and ends of paragraphs that are only there for who rejects their deletion. */
export function withoutDeleted({ content, openStart, openEnd }: Slice): Slice {
  const kept = keptNodes(content.content, openStart, openEnd);
  return kept.length > 0 ? new Slice(Fragment.from(kept), openStart, openEnd) : Slice.empty;
}

/** The first and the last node may be open: of these only a part was copied. */
function keptNodes(nodes: readonly Node[], openStart: number, openEnd: number): Node[] {
  const kept: Node[] = [];
  /** The text before the next paragraph, which it joins. */
  let joined: Node | null = null;
  for (const [index, node] of nodes.entries()) {
    const opens = [index === 0 ? openStart : 0, index === nodes.length - 1 ? openEnd : 0] as const;
    const isOpen = opens[0] + opens[1] > 0;
    if (node.isLeaf || node.isInline || !node.isTextblock) {
      const content = keptNodes(
        node.children,
        Math.max(opens[0] - 1, 0),
        Math.max(opens[1] - 1, 0),
      );
      const isEmptied = node.type.name === "table" && content.length === 0;
      if (isEmptied || (isDeleted(node) && !isOpen)) continue;
      kept.push(node.isLeaf ? node : node.copy(Fragment.from(content)));
      continue;
    }
    const content = Fragment.from(keptNodes(node.children, 0, 0));
    const whole: Node = node.copy(joined ? joined.content.append(content) : content);
    joined = isDeleted(node) && opens[1] === 0 ? whole : null;
    if (!joined) kept.push(whole);
  }
  if (joined?.childCount) kept.push(joined);
  return kept;
}

const isDeleted = ({ marks, attrs }: Node) =>
  attrs.markChange?.type === "deletion" || marks.some(({ type }) => type.name === "deletion");
