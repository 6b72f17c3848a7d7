import type { Node, ResolvedPos } from "prosemirror-model";

/** The paragraphs that are one line for who reads without what is deleted: the place is in one of them. */
export interface Line {
  /** Before the first paragraph. */
  from: number;
  /** Behind the last one. */
  to: number;
  hasTextBefore: boolean;
  hasTextBehind: boolean;
}

/** For a place in a paragraph. */
export function lineAround($pos: ResolvedPos): Line {
  const { parent, parentOffset } = $pos;
  const siblings = $pos.node(-1).children;
  const index = $pos.index(-1);
  let [first, last] = [index, index];
  while (isDeletedEnd(siblings[first - 1])) first--;
  while (isDeletedEnd(siblings[last]) && siblings[last + 1]?.isTextblock) last++;
  const before = siblings.slice(first, index);
  const behind = siblings.slice(index + 1, last + 1);
  return {
    from: $pos.posAtIndex(first, -1),
    to: $pos.posAtIndex(last + 1, -1),
    hasTextBefore: before.some((node) => hasText(node)) || hasText(parent, 0, parentOffset),
    hasTextBehind: behind.some((node) => hasText(node)) || hasText(parent, parentOffset),
  };
}

const isDeletedEnd = (node: Node | undefined) =>
  node?.isTextblock && node.attrs.markChange?.type === "deletion";

/** Whether anything stands there that is not deleted. */
function hasText(paragraph: Node, from = 0, to = paragraph.content.size): boolean {
  let found = false;
  paragraph.nodesBetween(from, to, ({ marks }) => {
    found ||= !marks.some(({ type }) => type.name === "deletion");
  });
  return found;
}
