import { groupBy, type InlineItem } from "../../../model/inlines";
import type { MarkChange, TrackedChange } from "../../../model/paragraph";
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
  const present = new Set(slices.map(({ old }) => old?.inline.change));
  const openIds = new Set(
    slices.flatMap(({ node }) => [
      ...node.marks.map(({ attrs }) => attrs.revisionId),
      node.attrs.markChange?.info.id,
    ]),
  );
  const outcomes = new Map<TrackedChange | undefined, Outcome>();
  const changedOrShown = source.filter(({ inline, length }) => inline.change || length > 0);
  for (const [, group] of groupBy(changedOrShown, ({ inline }) => nameOf(inline.change))) {
    const shown = group.flatMap(({ inline, length }) => (length > 0 && inline.change) || []);
    if (shown.length === 0 || shown.some(({ info }) => openIds.has(info.id))) continue;
    const outcome = shown.some((change) => present.has(change)) ? "kept" : "gone";
    for (const { inline } of group) outcomes.set(inline.change, outcome);
  }
  if (outcomes.size === 0) return [...source];
  return source.flatMap((one) => settle(one, outcomes.get(one.inline.change)));
}

/** The content of a paragraph as read, but for what stands unseen before its changed end, which was settled. */
export function settleWithEnd(
  source: readonly SourceInline[],
  end: MarkChange,
  outcome: Outcome,
): SourceInline[] {
  const last = source.findLastIndex(
    ({ inline, length }) => length > 0 || (inline.change && nameOf(inline.change) !== nameOf(end)),
  );
  return source.flatMap((one, index) => (index > last ? settle(one, outcome) : one));
}

function settle(one: SourceInline, outcome: Outcome | undefined): SourceInline | [] {
  const { change, ...inline } = one.inline;
  if (!change || !outcome || one.length > 0) return one;
  if (outcome === "kept") return { ...one, inline };
  // Who cuts what he sees of an insertion does not mean hidden words.
  return kindOf(change) === "deletion" || WORDLESS.has(inline.item.type) ? [] : one;
}

const WORDLESS: ReadonlySet<InlineItem["type"]> = new Set([
  "break",
  "fieldChar",
  "instrText",
  "run",
] as const);

/** Changes side by side with one name hang together. */
const nameOf = (change: TrackedChange | MarkChange | undefined) =>
  change && `${kindOf(change)} ${change.info.author}`;

export const kindOf = ({ type }: TrackedChange | MarkChange): MarkChange["type"] =>
  type === "insertion" || type === "moveTo" ? "insertion" : "deletion";
