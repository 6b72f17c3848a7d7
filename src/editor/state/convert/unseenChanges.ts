import { groupBy, type InlineItem } from "../../../model/inlines";
import { type Change, kindOf } from "../../../model/paragraph";
import type { NodeSlice, SourceInline } from "./compareContent";

// Nobody can accept or reject what no page shows, such as hidden text or the code of a field. So it
// is settled with what the same person changed alike around it: the text beside it or the end of its paragraph.

/** What became of a change: the text stayed without it, or went. */
type Outcome = "kept" | "gone";

/** The content as read, but for what stands unseen beside changed text that was settled. */
export function settleWithText(
  source: readonly SourceInline[],
  slices: readonly NodeSlice[],
): SourceInline[] {
  const present = new Set(slices.flatMap(({ old }) => old?.inline.changes));
  const openIds = new Set(
    slices.flatMap(({ node }) => [
      ...node.marks.map(({ attrs }) => attrs.revisionId),
      node.attrs.markChange?.info.id,
      node.attrs.markChange?.insertion?.id,
    ]),
  );
  const outcomes = new Map<Change, Outcome>();
  for (const kind of ["insertion", "deletion"] as const) {
    const changesOf = ({ inline }: SourceInline) =>
      inline.changes?.filter((change) => kindOf(change) === kind) ?? [];
    const changeOf = (one: SourceInline) => changesOf(one)[0];
    const changedOrShown = source.filter((one) => changeOf(one) || one.length > 0);
    for (const [, group] of groupBy(changedOrShown, (one) => nameOf(changeOf(one)))) {
      const shown = group.flatMap((one) => (one.length > 0 && changeOf(one)) || []);
      if (shown.length === 0 || shown.some(({ info }) => openIds.has(info.id))) continue;
      const outcome = shown.some((change) => present.has(change)) ? "kept" : "gone";
      for (const change of group.flatMap(changesOf)) outcomes.set(change, outcome);
    }
  }
  if (outcomes.size === 0) return [...source];
  return source.flatMap((one) => settle(one, (change) => outcomes.get(change)));
}

/** The content of a paragraph as read, but for what stands unseen before its changed end, which was settled. */
export function settleWithEnd(
  source: readonly SourceInline[],
  end: Change,
  outcome: Outcome,
): SourceInline[] {
  const isOfEnd = (change: Change) => nameOf(change) === nameOf(end);
  const last = source.findLastIndex(
    ({ inline, length }) => length > 0 || (inline.changes && !inline.changes.some(isOfEnd)),
  );
  return source.flatMap((one, index) =>
    index > last ? settle(one, (change) => (isOfEnd(change) ? outcome : undefined)) : one,
  );
}

function settle(
  one: SourceInline,
  outcomeOf: (change: Change) => Outcome | undefined,
): SourceInline | [] {
  const { changes, ...inline } = one.inline;
  if (!changes || one.length > 0) return one;
  // Who cuts what he sees of an insertion does not mean hidden words.
  const isGone = changes.some(
    (change) =>
      outcomeOf(change) === "gone" &&
      (kindOf(change) === "deletion" || WORDLESS.has(inline.item.type)),
  );
  if (isGone) return [];
  const open = changes.filter((change) => outcomeOf(change) !== "kept");
  return { ...one, inline: open.length > 0 ? { ...inline, changes: open } : inline };
}

const WORDLESS: ReadonlySet<InlineItem["type"]> = new Set([
  "break",
  "fieldChar",
  "instrText",
  "run",
] as const);

/** Changes side by side with one name hang together. */
const nameOf = (change: Change | undefined) => change && `${kindOf(change)} ${change.info.author}`;
