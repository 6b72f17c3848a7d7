import type { Node } from "prosemirror-model";
import { formattingEquals } from "../../../model/formattingEquals";
import { type Strand, takeApart } from "../../../model/strands";
import { updateRecord } from "../../../model/updateRecord";
import type { CommentedStrand } from "./commentRanges";
import {
  compareContent,
  type Piece,
  type PresentParagraph,
  type SourceStrand,
  showStrands,
} from "./compareContent";
import { commentIdOf, inlineNodesOf, isWriting } from "./inlineNodes";
import { controlContentOf, joinLinks, strandsOfNode } from "./nodesToInline";
import { marksToTextFormatting } from "./textMarks";
import { updateStrand } from "./updateStrand";

type WovenPiece = Piece &
  Readonly<{
    /** What has become of the strand in which it stood. */
    strand: Strand | undefined;
    /** What is not seen beside it. */
    ahead: Strand[];
    behind: Strand[];
  }>;

/**
 * The content that each of the paragraphs now has. Of `source`, which the nodes `before` showed, all
 * that the author did not touch is in it, also that which the editing document has no place for.
 */
export function weaveContent(
  source: readonly SourceStrand[],
  before: readonly Node[],
  paragraphs: readonly PresentParagraph[],
): CommentedStrand[][] {
  const pieces = compareContent(source, before, paragraphs).map(
    (piece): WovenPiece => ({ ...piece, strand: updateOld(piece), ahead: [], behind: [] }),
  );
  const texts = textsOfRuns(pieces);
  const contents = new Map(paragraphs.map((one) => [one, [] as CommentedStrand[]]));
  const [atStart = []] = contents.values();
  placeUnseen(source, pieces, texts, atStart);
  // For their comments the source has ranges already.
  const known = new Set([undefined, ...before.map(commentIdOf)]);
  for (const [index, { node, old, strand, ...piece }] of pieces.entries()) {
    const seen = strand
      ? [withRunOfText(strand, node, texts.get(old?.strand.run))]
      : newStrands(pieces, index, source);
    const commentId = commentIdOf(node);
    contents
      .get(piece.paragraph)
      ?.push(
        ...piece.ahead,
        ...(known.has(commentId) ? seen : seen.map((one) => ({ ...one, commentId }))),
        ...piece.behind,
      );
  }
  return [...contents.values()].map((strands) => joinLinks(strands));
}

function updateOld({ node, paragraph, old }: Piece): Strand | undefined {
  const updated = old && updateStrand(old.strand, old, node, paragraph);
  if (!updated || updated.run || updated.thing.type !== "inlineSdt") return updated;
  // A content control holds content of its own, which may have been edited in the same way.
  const before = inlineNodesOf(old.node);
  const source = showStrands(takeApart(updated.thing.content), before, old.inherited);
  const [strands = []] = weaveContent(source, before, [
    { ...paragraph, nodes: inlineNodesOf(node) },
  ]);
  const content = controlContentOf(strands);
  return { ...updated, thing: updateRecord(updated.thing, { content }) };
}

/** What the first text of each run and of each link has become. */
type TextsOfRuns = ReadonlyMap<Strand["run"] | Strand["link"], Strand>;

function textsOfRuns(pieces: readonly WovenPiece[]): TextsOfRuns {
  const texts = new Map<Strand["run"] | Strand["link"], Strand>();
  for (const { old, strand } of pieces.toReversed()) {
    if (strand?.thing.type !== "text") continue;
    texts.set(old?.strand.run, strand).set(old?.strand.link, strand);
  }
  texts.delete(undefined);
  return texts;
}

/** Tabs and the like show no formatting of their own, so they go with the text of their run. */
const withRunOfText = (strand: Strand, node: Node, text: Strand | undefined): Strand =>
  strand.run && text?.run && !node.isText ? { ...strand, run: text.run } : strand;

/** Puts what stands in the paragraph but not in its text beside the text that it stood by. */
function placeUnseen(
  source: readonly SourceStrand[],
  pieces: readonly WovenPiece[],
  texts: TextsOfRuns,
  atStart: Strand[],
) {
  const hadText = source.some(({ length }) => length > 0);
  const kept = pieces.flatMap((piece) => (piece.old ? { ...piece, ...piece.old } : []));
  let next = 0;
  let at = 0;
  for (const { strand, length } of source) {
    at += length;
    if (length > 0) continue;
    while ((kept[next]?.to ?? at + 1) <= at) next++;
    const [before, after] = [kept[next - 1], kept[next]];
    const isBehindText = before?.to === at;
    const isBeforeText = after !== undefined && after.from === at;
    // Part of the text for the reader, and so deleted with the text around it.
    const isCharacter = strand.thing.type === "break";
    if (hadText && !isBehindText && !isBeforeText && isCharacter) continue;
    const { link, change, run } = texts.get(strand.run ?? strand.link) ?? strand;
    const moved = strand.run
      ? { ...strand, link, change, run: run ?? strand.run }
      : { ...strand, link };
    // Text written at the edge of a comment does not belong to it.
    const startsRange = strand.thing.type === "commentRangeStart";
    if (isBeforeText && (startsRange || !isBehindText)) after.ahead.push(moved);
    else (before?.behind ?? atStart).push(moved);
  }
}

/**
 * What the author has written or pasted. New text belongs in the run, link and change in whose midst or
 * beside which it was written, else in a run that looks the same, so that also what no mark shows, such as
 * the language, goes on.
 */
function newStrands(
  pieces: readonly WovenPiece[],
  index: number,
  source: readonly SourceStrand[],
): Strand[] {
  const { node, from, to, paragraph } = pieces[index]!;
  if (!isWriting(node)) return strandsOfNode(node, paragraph);
  const neighbour = [pieces[index - 1], pieces[index + 1]].find(
    (one) => one?.node === node,
  )?.strand;
  const { run, link, change } = neighbour ?? { run: findRunAlike(node, paragraph, source) };
  return strandsOfNode(node.cut(from, to), paragraph).map((strand) =>
    strand.run && run ? { ...strand, run, ...(neighbour && { link, change }) } : strand,
  );
}

function findRunAlike(
  node: Node,
  { inherited }: PresentParagraph,
  source: readonly SourceStrand[],
) {
  const look = marksToTextFormatting(node.marks);
  const alike = source.find(
    ({ node: old }) =>
      old && isWriting(old) && formattingEquals(marksToTextFormatting(old.marks), look),
  );
  const run = alike?.strand.run;
  return run && formattingEquals(alike.inherited, inherited)
    ? updateRecord(run, { content: [], propertyChanges: undefined })
    : undefined;
}
