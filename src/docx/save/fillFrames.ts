import { findBeside } from "../../model/findBeside";
import { groupBy } from "../../model/strands";
import { elementName } from "../write/childOrder";
import { needsPreserving } from "../write/serializeRunContent";
import type { Frame, Leaf } from "./leavesIn";

/** Something to write; without `start` and `around` it is new in the file. */
export type Part = Partial<Leaf> &
  Readonly<{
    written: string;
    /** The elements to write it in; without them those that it has in common with its neighbours. */
    frames?: readonly Frame[] | undefined;
  }>;

/** Leaves that the model does not know, and the elements around those that it knows. */
export type Rest = Readonly<{ leaves: readonly Leaf[]; filled: ReadonlySet<object> }>;

/**
 * Writes parts in their elements; neighbours stand together in what they share. The rest stays beside what it
 * stood by, and goes with an element that has lost all else.
 */
export function fillFrames(parts: readonly Part[], { leaves, filled }: Rest): string[] {
  const inUse = new Set(parts.flatMap(({ frames }) => frames?.map(({ owner }) => owner) ?? []));
  const isEmptied = ({ owner }: Frame) => filled.has(owner) && !inUse.has(owner);
  const all = addRest(
    parts,
    leaves.filter(({ around }) => !around.some(isEmptied)),
  );
  const framesBefore = nearestFrames(all);
  const framesBehind = nearestFrames(all.toReversed()).reverse();
  const framed = all.map((part, index) => {
    const beside = [framesBefore[index] ?? [], framesBehind[index] ?? []] as const;
    // A comment's mark needs its run.
    const isThere = (frame: Frame) => frame.kind === "run" || !isEmptied(frame);
    return {
      written: part.written,
      frames: part.frames ?? framesBeside(part, ...beside).filter(isThere),
    };
  });
  return write(framed);
}

/** The elements that something has in common with a neighbour, and in them what else was around it. */
function framesBeside(
  { around = [] }: Part,
  before: readonly Frame[],
  behind: readonly Frame[],
): readonly Frame[] {
  const isIn = (frames: readonly Frame[], { owner }: Frame) =>
    frames.some((frame) => frame.owner === owner);
  const upToLastAround = (frames: readonly Frame[]) =>
    frames.slice(0, frames.findLastIndex((frame) => isIn(around, frame)) + 1);
  const common = before.filter((frame, depth) => isShared(frame, behind[depth]));
  const shared = [upToLastAround(before), upToLastAround(behind), common].reduce((a, b) =>
    b.length > a.length ? b : a,
  );
  return [...shared, ...around.filter((frame) => !isIn(shared, frame))];
}

/** For each part the frames of the last one, up to it, that has any. */
function nearestFrames(parts: readonly Part[]): (readonly Frame[])[] {
  let nearest: readonly Frame[] = [];
  return parts.map(({ frames = nearest }) => (nearest = frames));
}

/** Whether something new may stand in the element; a run is cut there. */
const isShared = ({ kind, owner }: Frame, other: Frame | undefined) =>
  kind !== "run" && kind !== "text" && owner === other?.owner;

/** The parts, and among them the rest, each beside what it is tied to. */
function addRest(parts: readonly Part[], rest: readonly Leaf[]): readonly Part[] {
  const besideOf = findBeside(parts, rest, (leaf, before, behind) => {
    const tie = countShared(leaf, before) - countShared(leaf, behind);
    return tie > 0 || (tie === 0 && isEnd(leaf));
  });
  const withRest = parts.flatMap((part) => {
    const { ahead, behind } = besideOf(part);
    return [...ahead, part, ...behind];
  });
  return [...besideOf().behind, ...withRest, ...besideOf().ahead];
}

const countShared = ({ around }: Leaf, other: Part | undefined) =>
  around.filter((frame) => other?.around?.includes(frame)).length;

/** Whether something ends here: what is new comes behind it. */
const isEnd = ({ written }: Leaf) => /(End|PrEx)$/.test(elementName(written));

type FramedText = Readonly<{ written: string; frames: readonly Frame[] }>;

const write = (texts: readonly FramedText[], depth = 0): string[] =>
  groupBy(texts, ({ frames }) => frames[depth], isSame).flatMap(([frame, group]) => {
    if (!frame) return group.map(({ written }) => written);
    const { tag, properties, kind, close } = frame;
    const content = write(group, depth + 1);
    const isNewText = kind === "text" && content.join("") !== frame.content;
    const start = isNewText && needsPreserving(content.join("")) ? preserveSpace(tag) : tag;
    return [start, properties, ...content, close];
  });

const isSame = (a: Frame | undefined, b: Frame | undefined) =>
  a?.owner === b?.owner && a?.tag === b?.tag && a?.properties === b?.properties;

const preserveSpace = (tag: string) => tag.replace(SPACE_ATTRIBUTE, ' xml:space="preserve"');

/** Where a start tag says what becomes of white space or, if it does not, could say so. */
const SPACE_ATTRIBUTE = /\sxml:space\s*=\s*(?:"[^"]*"|'[^']*')|(?=>$)/;
