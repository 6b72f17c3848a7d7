import type { SourceStretch } from "../../model/source";

/** An element around something in the file, without what it holds. */
export type Wrapper = Readonly<{
  startTag: string;
  properties: string;
  endTag: string;
  /** The element in the file, or whatever else tells it from others that begin alike. */
  owner: object;
  /** What it is in the model. */
  kind?: "control" | "link" | "change" | "run" | "text" | undefined;
  /** What it holds in the file. */
  content?: string;
}>;

/** A smallest piece of what the file holds: a paragraph, a marker, characters, white space between two. */
export type Leaf<Node = unknown> = Readonly<{
  start: number;
  xml: string;
  /** The elements around it, the outermost first. */
  wrappers: readonly Wrapper[];
  /** The last of them. */
  parent?: Node | undefined;
  /** What was read from it; nothing for what stands between nodes. */
  node?: Node | undefined;
}>;

/** What holds nodes, between two places of the text. */
export type Container<Node> = Readonly<{
  wrapper: Wrapper;
  contentStart: number;
  contentEnd: number;
  content: readonly Node[];
}>;

/** All that stands in a container, piece by piece. `open` gives the inside of a node that holds others. */
export function leavesIn<Node extends SourceStretch>(
  text: string,
  container: Omit<Container<Node>, "wrapper">,
  open: (node: Node) => Container<Node> | undefined,
): Leaf<Node>[] {
  const leaves: Leaf<Node>[] = [];
  // A long book has very many, and every save looks at them.
  const visit = (
    { contentStart, contentEnd, content }: Omit<Container<Node>, "wrapper">,
    wrappers: readonly Wrapper[],
    parent?: Node,
  ) => {
    let at = contentStart;
    const takeUpTo = (end: number, node?: Node) => {
      if (at < end) leaves.push({ start: at, xml: text.slice(at, end), wrappers, parent, node });
      at = end;
    };
    for (const node of content) {
      takeUpTo(node.start);
      const [inner, before] = [open(node), leaves.length];
      if (inner) visit(inner, [...wrappers, inner.wrapper], node);
      if (leaves.length > before) at = node.end;
      else takeUpTo(node.end, node);
    }
    takeUpTo(contentEnd);
  };
  visit(container, []);
  return leaves;
}
