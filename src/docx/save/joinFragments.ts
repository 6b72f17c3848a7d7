import { findBeside } from "../../model/findBeside";
import { groupBy } from "../../model/inlines";
import { elementName } from "../write/childOrder";
import { needsPreserving } from "../write/serializeRunContent";
import type { Leaf, Wrapper } from "./leavesIn";

/** Something to write; without `start` and `wrappers` it is new in the file. */
export type Fragment = Partial<Leaf> &
  Readonly<{
    xml: string;
    /** The elements to write it in; without them those that it has in common with its neighbours. */
    wrapIn?: readonly Wrapper[] | undefined;
  }>;

/** What the file holds beyond the model. */
export type Unmodelled = Readonly<{
  leaves: readonly Leaf[];
  /** The owners of the elements that hold what the model does know. */
  knownOwners: ReadonlySet<object>;
}>;

/**
 * Writes fragments in their elements; neighbours stand together in what they share. What the model does not
 * know stays beside what it stood by, and goes with an element that has lost all else.
 */
export function joinFragments(
  fragments: readonly Fragment[],
  { leaves, knownOwners }: Unmodelled,
): string[] {
  const inUse = new Set(fragments.flatMap(({ wrapIn }) => wrapIn?.map(({ owner }) => owner) ?? []));
  const isEmptied = ({ owner }: Wrapper) => knownOwners.has(owner) && !inUse.has(owner);
  const all = addUnmodelled(
    fragments,
    leaves.filter(({ wrappers }) => !wrappers.some(isEmptied)),
  );
  const before = nearestWrappers(all);
  const behind = nearestWrappers(all.toReversed()).reverse();
  // A comment's mark needs its run.
  const isThere = (wrapper: Wrapper) => wrapper.kind === "run" || !isEmptied(wrapper);
  const wrapped = all.map((fragment, index) => ({
    xml: fragment.xml,
    wrappers:
      fragment.wrapIn ??
      wrappersBeside(fragment, before[index] ?? [], behind[index] ?? []).filter(isThere),
  }));
  return write(wrapped);
}

/** The elements that something has in common with a neighbour, and in them what else was around it. */
function wrappersBeside(
  { wrappers = [] }: Fragment,
  before: readonly Wrapper[],
  behind: readonly Wrapper[],
): readonly Wrapper[] {
  const isIn = (some: readonly Wrapper[], { owner }: Wrapper) =>
    some.some((wrapper) => wrapper.owner === owner);
  const upToLastOwn = (some: readonly Wrapper[]) =>
    some.slice(0, some.findLastIndex((wrapper) => isIn(wrappers, wrapper)) + 1);
  const common = before.filter((wrapper, depth) => isShared(wrapper, behind[depth]));
  const shared = [upToLastOwn(before), upToLastOwn(behind), common].reduce((a, b) =>
    b.length > a.length ? b : a,
  );
  return [...shared, ...wrappers.filter((wrapper) => !isIn(shared, wrapper))];
}

/** For each fragment the elements of the last one, up to it, that has any. */
function nearestWrappers(fragments: readonly Fragment[]): (readonly Wrapper[])[] {
  let nearest: readonly Wrapper[] = [];
  return fragments.map(({ wrapIn }) => {
    if (wrapIn) nearest = wrapIn;
    return nearest;
  });
}

/** Whether something new may stand in the element; a run is cut there. */
const isShared = ({ kind, owner }: Wrapper, other: Wrapper | undefined) =>
  kind !== "run" && kind !== "text" && owner === other?.owner;

/** The fragments, and among them the leaves, each beside what it is tied to. */
function addUnmodelled(
  fragments: readonly Fragment[],
  leaves: readonly Leaf[],
): readonly Fragment[] {
  const besideOf = findBeside(fragments, leaves, (leaf, before, behind) => {
    const tie = countShared(leaf, before) - countShared(leaf, behind);
    return tie > 0 || (tie === 0 && isEnd(leaf));
  });
  const withLeaves = fragments.flatMap((fragment) => {
    const { ahead, behind } = besideOf(fragment);
    return [...ahead, fragment, ...behind];
  });
  return [...besideOf().behind, ...withLeaves, ...besideOf().ahead];
}

const countShared = ({ wrappers }: Leaf, other: Fragment | undefined) =>
  wrappers.filter((wrapper) => other?.wrappers?.includes(wrapper)).length;

/** Whether something ends here: what is new comes behind it. */
const isEnd = ({ xml }: Leaf) => /(End|PrEx)$/.test(elementName(xml));

type WrappedXml = Pick<Leaf, "xml" | "wrappers">;

const write = (texts: readonly WrappedXml[], depth = 0): string[] =>
  groupBy(texts, ({ wrappers }) => wrappers[depth], isSame).flatMap(([wrapper, group]) => {
    if (!wrapper) return group.map(({ xml }) => xml);
    const { startTag, properties, kind, endTag } = wrapper;
    const content = write(group, depth + 1);
    const isNewText = kind === "text" && content.join("") !== wrapper.content;
    const isSpaced = isNewText && needsPreserving(content.join(""));
    return [isSpaced ? preserveSpace(startTag) : startTag, properties, ...content, endTag];
  });

const isSame = (a: Wrapper | undefined, b: Wrapper | undefined) =>
  a?.owner === b?.owner && a?.startTag === b?.startTag && a?.properties === b?.properties;

const preserveSpace = (tag: string) => tag.replace(SPACE_ATTRIBUTE, ' xml:space="preserve"');

/** Where a start tag says what becomes of white space or, if it does not, could say so. */
const SPACE_ATTRIBUTE = /\sxml:space\s*=\s*(?:"[^"]*"|'[^']*')|(?=>$)/;
