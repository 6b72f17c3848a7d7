import type { Node } from "prosemirror-model";
import { formattingEquals } from "../../../model/formattingEquals";
import { cutText } from "../../../model/keptText";
import type { Run } from "../../../model/paragraph";
import { type Strand, takeApart } from "../../../model/strands";
import { updateRecord } from "../../../model/updateRecord";
import {
  type Comparison,
  type ContentPiece,
  compareContent,
  type EditedContent,
  measure,
  overlaps,
} from "./compareContent";
import { commentIdOf, inlineNodesOf, isWriting } from "./inlineNodes";
import { controlContentOf, joinLinks, strandsOfNode } from "./nodesToInline";
import { marksToTextFormatting } from "./textMarks";
import { type ParagraphContext, type ShownAs, updateStrand } from "./updateStrand";

/**
 * The content that each of the edited paragraphs now has. All that the author did not touch is
 * still what was read, also that which the editing document has no place for.
 */
export function weaveContent(
  content: EditedContent,
  contexts: readonly ParagraphContext[],
): Strand[][] {
  const comparison = compareContent(content);
  const kept = withRunsOfText(keptStrands(comparison, contexts));
  const placed = [
    // What is not seen goes before the text at the same place.
    ...unseenStrands(comparison, kept),
    ...kept,
    ...addedStrands(comparison, kept, contexts),
  ].sort((a, b) => a.at - b.at);

  const ends = comparison.after.filter(({ node }) => !node).map(({ from }) => from);
  return contexts.map((_context, index) => {
    const [start = -1, end = Number.POSITIVE_INFINITY] = [ends[index - 1], ends[index]];
    const strands = placed.filter(({ at }) => start < at && at <= end);
    return joinRuns(joinLinks(strands.map(({ strand }) => strand)));
  });
}

type PlacedStrand = Readonly<{ at: number; strand: Strand }>;
type KeptStrand = PlacedStrand & Readonly<{ source: Strand; piece: ContentPiece }>;

/** What of the source still stands in the text, cut where the author cut it. */
const keptStrands = (
  { source, before, after, common, knownComments }: Comparison,
  contexts: readonly ParagraphContext[],
): KeptStrand[] =>
  source.flatMap(({ strand, inherited, ...span }) => {
    const node = strand && overlaps(before, span.from, span.from + 1)[0]?.range.node;
    if (!node) return [];
    return overlaps(common, span.from, span.to).flatMap(({ range: { shift }, from, to }) =>
      overlaps(after, from + shift, to + shift).flatMap(({ range: piece, from: at, to: end }) => {
        const context = contexts[piece.paragraph];
        if (!piece.node || !context) return [];
        const cut = cutStrand(strand, at - shift - span.from, end - shift - span.from);
        const updated = updateKept(cut, { node, inherited }, piece.node, context);
        const commentId = commentIdOf(piece.node);
        const kept = knownComments.has(commentId) ? updated : { ...updated, commentId };
        return { at, strand: kept, source: strand, piece };
      }),
    );
  });

function cutStrand(strand: Strand, from: number, to: number): Strand {
  if (!strand.run || strand.part.type !== "text") return strand;
  const part = cutText(strand.part, from, to);
  return part === strand.part ? strand : { ...strand, part, isNew: true };
}

/** A content control holds content of its own, which may have been edited in the same way. */
function updateKept(
  strand: Strand,
  before: ShownAs,
  after: Node,
  context: ParagraphContext,
): Strand {
  const updated = updateStrand(strand, before, after, context);
  if (updated.run || updated.item.type !== "inlineSdt") return updated;
  const { inherited } = before;
  const source = takeApart(updated.item.content);
  const [strands = []] = weaveContent(
    {
      source: source.map((inner) => ({ strand: inner, length: measure(inner), inherited })),
      before: inlineNodesOf(before.node),
      after: inlineNodesOf(after),
    },
    [context],
  );
  return { ...updated, item: updateRecord(updated.item, { content: controlContentOf(strands) }) };
}

/** What stands in the paragraph but not in its text: it stays beside the text that it stood by. */
function unseenStrands({ source, common }: Comparison, kept: readonly KeptStrand[]) {
  const hadText = source.some(({ from, to }) => from < to);
  const texts = groupTexts(kept);
  const unseen: PlacedStrand[] = [];
  for (const { strand, from, to } of source) {
    if (!strand || from < to) continue;
    const left = common.findLast((stretch) => stretch.from < from && from <= stretch.to);
    const right = common.find((stretch) => stretch.from <= from && from < stretch.to);
    if (hadText && !left && !right && isCharacter(strand)) continue;
    // Text written at the edge of a comment does not belong to it.
    const startsRange = !strand.run && strand.item.type === "commentRangeStart";
    const beside = (startsRange && right) || left || right;
    const before = common.findLast((stretch) => stretch.to <= from);
    const at = beside ? from + beside.shift : before ? before.to + before.shift : 0;
    const text = textBeside(strand, at, texts)?.strand;
    const { link, change, run } = text ?? strand;
    unseen.push({
      at,
      strand: strand.run
        ? { ...strand, link, change, run: run ?? strand.run }
        : { ...strand, link },
    });
  }
  return unseen;
}

/** Tabs and the like show no formatting of their own, so they go with the text of their run. */
function withRunsOfText(kept: readonly KeptStrand[]): KeptStrand[] {
  const texts = groupTexts(kept);
  return kept.map((one) => {
    if (!one.strand.run || one.piece.node?.isText) return one;
    const run = textBeside(one.source, one.at, texts)?.strand.run;
    return run ? { ...one, strand: { ...one.strand, run } } : one;
  });
}

/** Part of the text for the reader, and so deleted with the text around it. */
const isCharacter = (strand: Strand) => strand.run !== undefined && strand.part.type === "break";

/** The texts that stood in each run and in each link, in their order. */
type TextGroups = ReadonlyMap<Strand["run"] | Strand["link"], readonly KeptStrand[]>;

function groupTexts(kept: readonly KeptStrand[]): TextGroups {
  const groups = new Map<Strand["run"] | Strand["link"], KeptStrand[]>();
  for (const text of kept) {
    if (!text.strand.run || text.strand.part.type !== "text") continue;
    for (const group of [text.source.run, text.source.link]) {
      if (!group) continue;
      const texts = groups.get(group);
      if (texts) texts.push(text);
      else groups.set(group, [text]);
    }
  }
  return groups;
}

/** The nearest text that stood in the same run or link. */
function textBeside(strand: Strand, at: number, groups: TextGroups): KeptStrand | undefined {
  const texts = groups.get(strand.run ?? strand.link) ?? [];
  return texts.findLast((other) => other.at < at) ?? texts[0];
}

/** What the author has written or pasted. */
function addedStrands(
  comparison: Comparison,
  kept: readonly KeptStrand[],
  contexts: readonly ParagraphContext[],
): PlacedStrand[] {
  const { after, common, knownComments } = comparison;
  const ends = [...common.map(({ from, shift }) => from + shift), Number.POSITIVE_INFINITY];
  const starts = [0, ...common.map(({ to, shift }) => to + shift)];
  const gaps = starts.flatMap((from, index) => overlaps(after, from, ends[index] ?? from));
  return gaps.flatMap(({ range: piece, from: at, to }) => {
    const context = contexts[piece.paragraph];
    if (!piece.node || !context) return [];
    const isText = isWriting(piece.node);
    const node = isText ? piece.node.cut(at - piece.from, to - piece.from) : piece.node;
    const place = isText ? placeFor(piece, at, comparison, kept, context) : undefined;
    return strandsOfNode(node, context).map((added) => {
      const commentId = knownComments.has(added.commentId) ? undefined : added.commentId;
      const strand = { ...added, commentId };
      return { at, strand: strand.run && place ? { ...strand, ...place } : strand };
    });
  });
}

/**
 * Where new text belongs: in the run, link and change in whose midst or beside which it was written,
 * else in a run that looks the same, so that also what no mark shows, such as the language, goes on.
 */
function placeFor(
  piece: ContentPiece,
  at: number,
  { source, before }: Comparison,
  kept: readonly KeptStrand[],
  { inherited }: ParagraphContext,
): (Pick<Strand, "link" | "change"> & { run: Run }) | undefined {
  const beside = kept.filter((other) => other.piece === piece);
  const neighbour = (beside.findLast((other) => other.at < at) ?? beside[0])?.strand;
  if (neighbour?.run) {
    const { run, link, change } = neighbour;
    return { run, link, change };
  }
  const look = marksToTextFormatting(piece.node?.marks ?? []);
  const alike = before.find(
    ({ node }) =>
      node && isWriting(node) && formattingEquals(marksToTextFormatting(node.marks), look),
  );
  const span = alike && source.find(({ from, to }) => from <= alike.from && alike.from < to);
  const run = span?.strand?.run;
  return run && formattingEquals(span.inherited, inherited)
    ? { run: updateRecord(run, { content: [], propertyChanges: undefined }) }
    : undefined;
}

/** Neighbours whose formatting was changed alike are one run. */
function joinRuns(strands: readonly Strand[]): Strand[] {
  let previous: Run | undefined;
  return strands.map((strand) => {
    if (strand.run && previous && isAlike(strand.run, previous))
      return { ...strand, run: previous };
    previous = strand.run;
    return strand;
  });
}

const isAlike = (a: Run, b: Run) =>
  a.content.length + b.content.length === 0 &&
  a.propertyChanges === b.propertyChanges &&
  formattingEquals(a.formatting, b.formatting);
