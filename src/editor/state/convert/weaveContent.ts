import type { Node } from "prosemirror-model";
import { formattingEquals } from "../../../model/formattingEquals";
import { cutText } from "../../../model/keptText";
import type { Run } from "../../../model/paragraph";
import { type Strand, takeApart } from "../../../model/strands";
import { updateRecord } from "../../../model/updateRecord";
import type { CommentedStrand } from "./commentRanges";
import {
  type Comparison,
  compareContent,
  measure,
  overlaps,
  type PresentNode,
  type PresentParagraph,
  type SourceStrand,
} from "./compareContent";
import { commentIdOf, inlineNodesOf, isWriting } from "./inlineNodes";
import { controlContentOf, joinLinks, strandsOfNode } from "./nodesToInline";
import { marksToTextFormatting } from "./textMarks";
import { type ShownAs, updateStrand } from "./updateStrand";

/**
 * The content that each of the paragraphs now has. Of `source`, which the nodes `before` showed, all
 * that the author did not touch is in it, also that which the editing document has no place for.
 */
export function weaveContent(
  source: readonly SourceStrand[],
  before: readonly Node[],
  paragraphs: readonly PresentParagraph[],
): CommentedStrand[][] {
  const comparison = compareContent(source, before, paragraphs);
  const kept = keptStrands(comparison);
  const texts = textsOfRuns(kept);
  const placed = [
    // What is not seen goes before the text at the same place.
    ...unseenStrands(comparison, texts, paragraphs),
    ...kept.map((one) => withRunOfText(one, texts)),
    ...addedStrands(comparison, kept),
  ].sort((a, b) => a.at - b.at);

  // For their comments the source has ranges already.
  const known = new Set([undefined, ...before.map(commentIdOf)]);
  return paragraphs.map((paragraph) => {
    const strands = placed.flatMap((one) => {
      if (one.paragraph !== paragraph) return [];
      const commentId = one.node && commentIdOf(one.node);
      return known.has(commentId) ? one.strand : { ...one.strand, commentId };
    });
    return joinLinks(strands);
  });
}

/** A strand, its place in the present text, and the node that shows it. */
type PlacedStrand = Readonly<{
  at: number;
  paragraph: PresentParagraph | undefined;
  strand: Strand;
  node?: Node;
}>;
type KeptStrand = PlacedStrand & Readonly<{ source: Strand; node: Node }>;

/** What of the source still stands in the text, cut where the author cut it. */
const keptStrands = ({ source, present, common }: Comparison): KeptStrand[] =>
  source.flatMap(({ strand, inherited, node: before, ...span }) => {
    if (!before) return [];
    return overlaps(common, span.from, span.to).flatMap(({ range: { shift }, from, to }) =>
      overlaps(present, from + shift, to + shift).map(({ range, from: at, to: end }) => {
        const { node, paragraph } = range;
        const cut = cutStrand(strand, at - shift - span.from, end - shift - span.from);
        const updated = updateKept(cut, { node: before, inherited }, node, paragraph);
        return { at, paragraph, strand: updated, source: strand, node };
      }),
    );
  });

const cutStrand = (strand: Strand, from: number, to: number): Strand =>
  strand.run && strand.thing.type === "text"
    ? { ...strand, thing: cutText(strand.thing, from, to) }
    : strand;

/** A content control holds content of its own, which may have been edited in the same way. */
function updateKept(
  strand: Strand,
  before: ShownAs,
  after: Node,
  paragraph: PresentParagraph,
): Strand {
  const updated = updateStrand(strand, before, after, paragraph);
  if (updated.run || updated.thing.type !== "inlineSdt") return updated;
  const { inherited } = before;
  const source = takeApart(updated.thing.content).map((inner) => ({
    strand: inner,
    length: measure(inner),
    inherited,
  }));
  const [strands = []] = weaveContent(source, inlineNodesOf(before.node), [
    { ...paragraph, nodes: inlineNodesOf(after) },
  ]);
  const content = controlContentOf(strands);
  return { ...updated, thing: updateRecord(updated.thing, { content }) };
}

/** What stands in the paragraph but not in its text: it stays beside the text that it stood by. */
function unseenStrands(
  { source, present, common }: Comparison,
  texts: TextsOfRuns,
  [first]: readonly PresentParagraph[],
): PlacedStrand[] {
  const hadText = source.some(({ length }) => length > 0);
  return source.flatMap(({ strand, from, length }) => {
    if (length > 0) return [];
    const before = common.findLast((stretch) => stretch.from < from);
    const behind = common.find((stretch) => from < stretch.to);
    const isBehindText = before !== undefined && from <= before.to;
    const isBeforeText = behind !== undefined && behind.from <= from;
    // Part of the text for the reader, and so deleted with the text around it.
    const isCharacter = strand.thing.type === "break";
    if (hadText && !isBehindText && !isBeforeText && isCharacter) return [];
    // Text written at the edge of a comment does not belong to it.
    const startsRange = strand.thing.type === "commentRangeStart";
    const goesAhead = isBeforeText && (startsRange || !isBehindText);
    const at = goesAhead
      ? from + behind.shift
      : before
        ? Math.min(from, before.to) + before.shift
        : 0;
    const [beside] = goesAhead ? overlaps(present, at, at + 1) : overlaps(present, at - 1, at);
    const { link, change, run } = texts.get(strand.run ?? strand.link) ?? strand;
    const moved = strand.run
      ? { ...strand, link, change, run: run ?? strand.run }
      : { ...strand, link };
    return { at, paragraph: beside?.range.paragraph ?? first, strand: moved };
  });
}

/** Tabs and the like show no formatting of their own, so they go with the text of their run. */
function withRunOfText(one: KeptStrand, texts: TextsOfRuns): KeptStrand {
  const run = one.node.isText ? undefined : texts.get(one.source.run)?.run;
  return one.strand.run && run ? { ...one, strand: { ...one.strand, run } } : one;
}

/** What the first text of each run and of each link has become. */
type TextsOfRuns = ReadonlyMap<Strand["run"] | Strand["link"], Strand>;

function textsOfRuns(kept: readonly KeptStrand[]): TextsOfRuns {
  const texts = new Map<Strand["run"] | Strand["link"], Strand>();
  for (const { source, strand } of kept.toReversed()) {
    if (strand.thing.type === "text") {
      texts.set(source.run, strand).set(source.link, strand);
    }
  }
  texts.delete(undefined);
  return texts;
}

/** What the author has written or pasted. */
function addedStrands(comparison: Comparison, kept: readonly KeptStrand[]): PlacedStrand[] {
  const { present, common } = comparison;
  const ends = [...common.map(({ from, shift }) => from + shift), Number.POSITIVE_INFINITY];
  const starts = [0, ...common.map(({ to, shift }) => to + shift)];
  const gaps = starts.flatMap((from, index) => overlaps(present, from, ends[index] ?? from));
  return gaps.flatMap(({ range, from: at, to }) => {
    const { node, paragraph } = range;
    const isText = isWriting(node);
    const added = isText ? node.cut(at - range.from, to - range.from) : node;
    const place = isText ? placeFor(range, at, comparison, kept) : undefined;
    return strandsOfNode(added, paragraph).map((strand) => ({
      at,
      paragraph,
      strand: strand.run && place ? { ...strand, ...place } : strand,
      node,
    }));
  });
}

/**
 * Where new text belongs: in the run, link and change in whose midst or beside which it was written,
 * else in a run that looks the same, so that also what no mark shows, such as the language, goes on.
 */
function placeFor(
  { node, paragraph }: PresentNode,
  at: number,
  { source }: Comparison,
  kept: readonly KeptStrand[],
): (Pick<Strand, "link" | "change"> & { run: Run }) | undefined {
  const beside = kept.filter((other) => other.node === node);
  const neighbour = (beside.findLast((other) => other.at < at) ?? beside[0])?.strand;
  if (neighbour?.run) {
    const { run, link, change } = neighbour;
    return { run, link, change };
  }
  const look = marksToTextFormatting(node.marks);
  const alike = source.find(
    ({ node: old }) =>
      old && isWriting(old) && formattingEquals(marksToTextFormatting(old.marks), look),
  );
  const run = alike?.strand.run;
  return run && formattingEquals(alike.inherited, paragraph.inherited)
    ? { run: updateRecord(run, { content: [], propertyChanges: undefined }) }
    : undefined;
}
