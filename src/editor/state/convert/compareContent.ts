import type { Node } from "prosemirror-model";
import type { TextFormatting } from "../../../model/formatting";
import { cutText } from "../../../model/keptText";
import type { ParagraphContent } from "../../../model/paragraph";
import type { Strand } from "../../../model/strands";
import { sum } from "../../../model/sum";
import { schema } from "../../schema/schema";
import { commonText, lengthOf } from "./commonText";
import { convertRunContent, isHidden } from "./inlineToNodes";
import { isPageBreak } from "./pageBreaks";
import type { ParagraphContext } from "./updateStrand";

/** A strand of content as read. */
export type SourceStrand = Readonly<{
  strand: Strand;
  /** How many characters of the compared text stand for it. */
  length: number;
  /** What its paragraph gave to its run. */
  inherited: TextFormatting | undefined;
  /** What showed it; nothing for what was not shown. */
  node?: Node | undefined;
}>;

/** The inline nodes that a paragraph has now. */
export type PresentParagraph = ParagraphContext & Readonly<{ nodes: readonly Node[] }>;

/** What a node shows from one of its characters to another. */
export type Piece = Readonly<{
  node: Node;
  from: number;
  to: number;
  paragraph: PresentParagraph;
  /** What it was, between two places in the old text; new text was nothing. */
  old?: Readonly<{ strand: Strand; inherited: TextFormatting | undefined; node: Node }> &
    Readonly<{ from: number; to: number }>;
}>;

/**
 * Compares content as it was read with that of some paragraphs. All that these show comes back in pieces, of
 * which each stood in one strand or is new.
 */
export function compareContent(
  source: readonly SourceStrand[],
  before: readonly Node[],
  paragraphs: readonly PresentParagraph[],
): Piece[] {
  const present = paragraphs.flatMap((paragraph) =>
    paragraph.nodes.map((node) => ({ node, paragraph, length: lengthOf(node) })),
  );
  const [findStrand, findNode] = [createFinder(source), createFinder(present)];
  /** What stood at a place in the old text, up to `end` at most. */
  const findOld = (from: number, end: number): Piece["old"] => {
    const found = findStrand(from);
    const { strand, inherited, node } = found?.item ?? {};
    if (!found || !strand || !node) return undefined;
    const to = Math.min(end, found.end);
    return {
      strand: cutStrand(strand, from - found.start, to - found.start),
      inherited,
      node,
      from,
      to,
    };
  };
  const pieces: Piece[] = [];
  let at = 0;
  /** Adds the pieces up to `end`; what is not new stood `shift` characters further to the left. */
  const addUpTo = (end: number, shift?: number) => {
    for (let shown = findNode(at); shown && at < end; shown = findNode(at)) {
      const { start } = shown;
      const { node, paragraph } = shown.item;
      const last = Math.min(end, shown.end);
      const old = shift === undefined ? undefined : findOld(at - shift, last - shift);
      const to = old ? at + old.to - old.from : last;
      pieces.push({ node, paragraph, from: at - start, to: to - start, ...(old && { old }) });
      at = to;
    }
  };
  const common = commonText(
    before,
    present.map(({ node }) => node),
  );
  for (const { before: place, after, length } of common) {
    addUpTo(after);
    addUpTo(after + length, after - place);
  }
  addUpTo(sum(present.map(({ length }) => length)));
  return pieces;
}

const cutStrand = (strand: Strand, from: number, to: number): Strand =>
  strand.run && strand.thing.type === "text"
    ? { ...strand, thing: cutText(strand.thing, from, to) }
    : strand;

/** Finds the item that stands at a place in the text that all make up; places must not go back. */
function createFinder<Item extends Readonly<{ length: number }>>(items: readonly Item[]) {
  let index = 0;
  let start = 0;
  return (place: number) => {
    for (let item = items[index]; item; item = items[++index]) {
      const end = start + item.length;
      if (place < end) return { item, start, end };
      start = end;
    }
    return undefined;
  };
}

/** The strands of content that `nodes` showed, in order. */
export function showStrands(
  strands: readonly Strand[],
  nodes: readonly Node[],
  inherited: TextFormatting | undefined,
): SourceStrand[] {
  const findNode = createFinder(nodes.map((node) => ({ node, length: lengthOf(node) })));
  let at = 0;
  return strands.map((strand) => {
    const node = findNode(at)?.item.node;
    const length = node ? measure(strand, node) : 0;
    at += length;
    return { strand, length, inherited, ...(length > 0 && { node }) };
  });
}

/** How many characters stand for a strand that begins in a node. */
function measure(strand: Strand, node: Node): number {
  // Page breaks in a row are one node.
  if (isPageBreak(strand)) return Number(node.type === schema.nodes.pageBreak);
  if (!strand.run) return SHOWN_ITEMS.has(strand.thing.type) ? 1 : 0;
  const { thing, run } = strand;
  if (isHidden(run)) return 0;
  return thing.type === "text" ? thing.text.length : convertRunContent(thing, []).length;
}

const SHOWN_ITEMS: ReadonlySet<ParagraphContent["type"]> = new Set([
  "simpleField",
  "complexField",
  "inlineSdt",
  "mathEquation",
] as const);
