import type { Node } from "prosemirror-model";
import { findBeside } from "../../../model/findBeside";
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
    /** Where it stood in the old text. */
    start?: number | undefined;
    /** What has become of the strand in which it stood. */
    strand: Strand | undefined;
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
    (piece): WovenPiece => ({ ...piece, start: piece.old?.from, strand: updateOld(piece) }),
  );
  const texts = textsOfRuns(pieces);
  const unseenBeside = findUnseen(source, pieces, texts);
  // For their comments the source has ranges already.
  const known = new Set([undefined, ...before.map(commentIdOf)]);
  return paragraphs.map((paragraph, index) => {
    const strands = pieces.flatMap((piece, at): readonly CommentedStrand[] => {
      if (piece.paragraph !== paragraph) return [];
      const { node, old, strand } = piece;
      const seen = strand
        ? [withRunOfText(strand, node, texts.get(old?.strand.run))]
        : newStrands(pieces, at, source);
      const commentId = commentIdOf(node);
      const { ahead, behind } = unseenBeside(piece);
      const isKnown = known.has(commentId);
      return [
        ...ahead,
        ...(isKnown ? seen : seen.map((one) => ({ ...one, commentId }))),
        ...behind,
      ];
    });
    return joinLinks(index === 0 ? [...unseenBeside().behind, ...strands] : strands);
  });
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

/** Finds for each piece what stands beside it in the paragraph but not in its text. */
function findUnseen(
  source: readonly SourceStrand[],
  pieces: readonly WovenPiece[],
  texts: TextsOfRuns,
) {
  const edges = new Set(pieces.flatMap(({ start, old }) => [start, old?.to]));
  const hadText = source.some(({ length }) => length > 0);
  let start = 0;
  const unseen = source.flatMap(({ strand, length }) => {
    start += length;
    // Part of the text for the reader, and so deleted with the text around it.
    const isDeleted = strand.thing.type === "break" && hadText && !edges.has(start);
    if (length > 0 || isDeleted) return [];
    const { link, change, run } = texts.get(strand.run ?? strand.link) ?? strand;
    return strand.run
      ? { ...strand, start, link, change, run: run ?? strand.run }
      : { ...strand, start, link };
  });
  return findBeside(pieces, unseen, ({ start, thing }, before, after) => {
    const [isBehindText, isBeforeText] = [before?.old?.to === start, after?.start === start];
    // Text written at the edge of a comment does not belong to it.
    return !isBeforeText || (isBehindText && thing.type !== "commentRangeStart");
  });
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
