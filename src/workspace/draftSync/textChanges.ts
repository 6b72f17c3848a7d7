import { Fragment, Node } from "prosemirror-model";
import { remember } from "../../model/remember";

/**
 * What an author has made of a text, told by the text itself and short enough to be written down every
 * second. It is JSON: a list in which `[from, to]` stands for blocks of that text, `[from]` for all from there on,
 * and anything else for a block of its own, whose `_origins` are the places where the nodes stood that it was made
 * of.
 */

export interface ShownText {
  doc: Node;
  /** How often something else was changed, such as a header: these changes don't tell of it. */
  editsBesideText: number;
  /** The rest of a long text is still to come. */
  isBeginning: boolean;
}

/** A top-level block, and a node in it, counted among those that have origins. */
type Place = readonly [block: number, index: number];

/** Blocks of the old text that are still there, up to, not including, `to`. */
type Stretch = [from: number, to: number];

// More than this would hold up the next letter.
const MOST_NEW_BLOCKS = 500;
const LONGEST_CHANGES = 400_000;

/** Runs every second while the author writes. Null where the answer would be too long, or there is none. */
export function describeChanges(
  old: ShownText,
  { doc, editsBesideText, isBeginning }: ShownText,
): string | null {
  if (old.editsBesideText !== editsBesideText || old.isBeginning !== isBeginning) return null;
  const before = old.doc.children;
  const stretches: Stretch[] = [];
  const parts: (Stretch | Node)[] = [];
  let next = 0;
  for (const block of doc.children) {
    const index = before[next] === block ? next : before.indexOf(block);
    const last = parts.at(-1);
    if (index < 0 && bringsPicture(block, before)) return null;
    if (index < 0) parts.push(block);
    else if (Array.isArray(last) && last[1] === index) last[1] += 1;
    else {
      const stretch: Stretch = [index, index + 1];
      stretches.push(stretch);
      parts.push(stretch);
    }
    if (index >= 0) next = index + 1;
    else if (parts.length - stretches.length > MOST_NEW_BLOCKS) return null;
  }
  if (stretches.length === 0) return null; // another text, which the editor has loaded since

  const findPlaces = createPlaceFinder(before, stretches);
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
  if (isBeginning) written.push(`[${before.length}]`);
  return `[${written.join()}]`;
}

/** A text only names its pictures: one that the old file lacks can't be told. */
function bringsPicture(block: Node, before: readonly Node[]): boolean {
  let isBrought = false;
  block.descendants(({ attrs }) => {
    isBrought ||= Boolean(attrs._picture) && !listPictures(before).has(attrs.src);
  });
  return isBrought;
}

const listPictures = remember((blocks: readonly Node[]) => {
  const sources = new Set<unknown>();
  for (const block of blocks) block.descendants(({ attrs }) => void sources.add(attrs.src));
  return sources;
});

/**
 * Tells where the nodes stood that a new one was made of. What is gone comes first. A paragraph that was
 * divided may still be there, beside the new one; of a copy it stands anywhere.
 */
function createPlaceFinder(
  before: readonly Node[],
  stretches: readonly Stretch[],
): (origin: object) => readonly Place[] {
  const gone: number[] = [];
  let end = 0;
  for (const [from, to] of [...stretches].sort(([a], [b]) => a - b)) {
    while (end < from) gone.push(end++);
    end = Math.max(end, to);
  }
  while (end < before.length) gone.push(end++);
  const beside = new Set(stretches.flatMap(([from, to]) => [from, to - 1]));
  const indexes = [gone, beside].map((blocks) => indexOrigins(before, blocks));
  return (origin) =>
    indexes.map((index) => index.get(origin)).find(Boolean) ??
    indexAllOrigins(before).get(origin) ??
    [];
}

const indexAllOrigins = remember((before: readonly Node[]) => indexOrigins(before, before.keys()));

function indexOrigins(before: readonly Node[], blocks: Iterable<number>): Map<object, Place[]> {
  const places = new Map<object, Place[]>();
  for (const block of blocks) {
    for (const [index, { attrs }] of nodesWithOrigins(before[block]!).entries()) {
      for (const origin of attrs._origins ?? []) {
        places.set(origin, [...(places.get(origin) ?? []), [block, index]]);
      }
    }
  }
  return places;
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

/** The block itself and those inside it, in the order of the text. */
function nodesWithOrigins(block: Node): Node[] {
  if (block.isTextblock) return [block];
  const inside = block.children.filter(({ attrs }) => "_origins" in attrs);
  return [block, ...inside.flatMap(nodesWithOrigins)];
}
