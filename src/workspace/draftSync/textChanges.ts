import { Fragment, Node } from "prosemirror-model";
import { remember } from "../../model/remember";

/**
 * What an author has made of a text, told by the text itself and short enough to be written down every
 * second. It is JSON: a list in which `[from, to]` stands for blocks of that text and anything else for a
 * block of its own, whose `_origins` are the places where the nodes stood that it was made of.
 */

export interface ShownText {
  doc: Node;
  /** How often something else was changed, such as a header: these changes don't tell of it. */
  editsBesideText: number;
}

/** The top-level block, and the how manieth node it is in there of those that have origins. */
type Place = readonly [block: number, index: number];

/** More than this would hold up the next letter. */
const LONGEST_CHANGES = 400_000;

/** Null where that would be too long, or can't be told. */
export function describeChanges(
  old: ShownText,
  { doc, editsBesideText }: ShownText,
): string | null {
  if (old.editsBesideText !== editsBesideText) return null;
  const before = old.doc;
  const indexOf = indexBlocks(before);
  const kept = new Set<number>();
  const parts: ([from: number, to: number] | Node)[] = [];
  for (const block of doc.children) {
    const [last] = parts.slice(-1);
    const next = Array.isArray(last) ? last[1] : undefined;
    const index = next !== undefined && before.maybeChild(next) === block ? next : indexOf(block);
    if (index === undefined) parts.push(block);
    else {
      if (Array.isArray(last) && index === next) last[1] += 1;
      else parts.push([index, index + 1]);
      kept.add(index);
    }
  }
  if (kept.size === 0) return null; // another text, which the editor has loaded since

  const placesOf = indexOrigins(before);
  const findPlaces = (origin: object): readonly Place[] => {
    const places = placesOf(origin);
    // Parts of what was one paragraph have the same origin: those that are still there are not meant.
    const gone = places.filter(([block]) => !kept.has(block));
    return gone.length > 0 ? gone : places;
  };
  const written: string[] = [];
  let length = 0;
  for (const part of parts) {
    const text = JSON.stringify(part, (field, value) =>
      field === "_origins" ? value?.flatMap(findPlaces) : value,
    );
    length += text.length;
    if (length > LONGEST_CHANGES) return null;
    written.push(text);
  }
  return `[${written.join()}]`;
}

/** The text with its changes. Its blocks may be other objects than those that the changes were told by. */
export function applyChanges(before: Node, changes: string): Node {
  const parts: unknown[] = JSON.parse(changes, (field, value) =>
    field === "_origins"
      ? value.flatMap(([block, index]: Place) => {
          return nodesWithOrigins(before.child(block))[index]?.attrs._origins ?? [];
        })
      : value,
  );
  const { schema } = before.type;
  const blocks = parts.flatMap((part) =>
    Array.isArray(part) ? before.children.slice(...part) : Node.fromJSON(schema, part),
  );
  return before.copy(Fragment.from(blocks));
}

const indexBlocks = remember(({ children }: Node) => {
  const indexes = new Map(children.map((block, index) => [block, index]));
  return (block: Node) => indexes.get(block);
});

const indexOrigins = remember(({ children }: Node) => {
  const places = new Map<object, Place[]>();
  for (const [block, child] of children.entries()) {
    for (const [index, { attrs }] of nodesWithOrigins(child).entries()) {
      for (const origin of attrs._origins ?? []) {
        places.set(origin, [...(places.get(origin) ?? []), [block, index]]);
      }
    }
  }
  return (origin: object) => places.get(origin) ?? [];
});

/** The block itself and those inside it, in the order of the text. */
const nodesWithOrigins = remember((block: Node): readonly Node[] => {
  const nodes = [block];
  block.descendants((node) => {
    if ("_origins" in node.attrs) nodes.push(node);
    return !node.isTextblock;
  });
  return nodes;
});
