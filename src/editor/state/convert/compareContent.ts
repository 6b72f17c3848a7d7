import type { Node } from "prosemirror-model";
import { commonStretches } from "../../../model/commonStretches";
import type { TextFormatting } from "../../../model/formatting";
import { cutText } from "../../../model/keptText";
import type { ParagraphContent } from "../../../model/paragraph";
import type { Strand } from "../../../model/strands";
import { schema } from "../../schema/schema";
import { isWriting, noteMarkOf } from "./inlineNodes";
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
  const spell = createSpelling();
  const textOf = (nodes: readonly Node[]) => nodes.map(spell).join("");
  const present = paragraphs.flatMap((paragraph) =>
    paragraph.nodes.map((node) => ({ node, paragraph, length: lengthOf(node) })),
  );
  const text = textOf(present.map(({ node }) => node));
  const [findStrand, findNode] = [createFinder(source), createFinder(present)];
  /** What stood at a place in the old text, up to `end` at most. */
  const findOld = (from: number, end: number): Piece["old"] => {
    const source = findStrand(from);
    if (!source?.node) return undefined;
    const { inherited, node, start } = source;
    const to = Math.min(end, source.end);
    return {
      strand: cutStrand(source.strand, from - start, to - start),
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
      const { node, paragraph, start } = shown;
      const last = Math.min(end, shown.end);
      const old = shift === undefined ? undefined : findOld(at - shift, last - shift);
      const to = old ? at + old.to - old.from : last;
      pieces.push({ node, paragraph, from: at - start, to: to - start, ...(old && { old }) });
      at = to;
    }
  };
  for (const { before: place, after, length } of commonStretches(textOf(before), text)) {
    addUpTo(after);
    addUpTo(after + length, after - place);
  }
  addUpTo(text.length);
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
      if (place < end) return { ...item, start, end };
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
    const node = findNode(at)?.node;
    const length = node ? measure(strand, node) : 0;
    at += length;
    return { strand, length, inherited, ...(length > 0 && { node }) };
  });
}

/** How many characters stand for a node. */
const lengthOf = (node: Node) => (isWriting(node) ? node.nodeSize : 1);

/** How many characters stand for a strand that begins in a node. */
export function measure(strand: Strand, node?: Node): number {
  // Page breaks in a row are one node.
  if (isPageBreak(strand)) return Number(node?.type === schema.nodes.pageBreak);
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

// Halves of characters that count as two, so that no text can hold one alone.
const FIRST_THING = 0xdc00;
const MAX_THINGS = 0x400;

/** Writes a thing that is no text as one character, the same one for the same thing. */
function createSpelling(): (node: Node) => string {
  const things = new Map<string, number>();
  return (node) => {
    if (isWriting(node)) return node.text ?? "";
    const name = nameOfThing(node);
    const index = things.get(name) ?? things.size;
    things.set(name, index);
    return String.fromCharCode(FIRST_THING + (index % MAX_THINGS));
  };
}

/** A picture stays the same when its size or place changes; other things show in their attributes. */
function nameOfThing(node: Node): string {
  const { src, rId } = node.attrs;
  const isImage = node.type === schema.nodes.image;
  const attrs = isImage ? { src, rId } : (noteMarkOf(node)?.attrs ?? node.attrs);
  return JSON.stringify([node.type.name, attrs]);
}
