import type { Node } from "prosemirror-model";
import { commonStretches } from "../../../model/commonStretches";
import type { TextFormatting } from "../../../model/formatting";
import type { ParagraphContent } from "../../../model/paragraph";
import type { Strand } from "../../../model/strands";
import { schema } from "../../schema/schema";
import { isWriting, noteMarkOf } from "./inlineNodes";
import { convertRunContent, isHidden } from "./inlineToNodes";
import type { ParagraphContext } from "./updateStrand";

/** A strand of content as read. */
export type SourceStrand = Readonly<{
  strand: Strand;
  /** How many characters of the compared text stand for it. */
  length: number;
  /** What its paragraph gave to its run. */
  inherited: TextFormatting | undefined;
}>;

/** The inline nodes that a paragraph has now. */
export type PresentParagraph = ParagraphContext & Readonly<{ nodes: readonly Node[] }>;

type Range = Readonly<{ from: number; to: number }>;

/** Places are counted in the characters of the text, in `source` of the old one. */
export type Comparison = Readonly<{
  /** With the node that showed each strand; what was not shown has none. */
  source: readonly (SourceStrand & Range & Readonly<{ node: Node | undefined }>)[];
  present: readonly PresentNode[];
  /** What both texts have in common: `shift` leads from the old place to the present one. */
  common: readonly (Range & Readonly<{ shift: number }>)[];
}>;
export type PresentNode = Range & Readonly<{ node: Node; paragraph: PresentParagraph }>;

/** Compares content as it was read, and shown by the nodes `before`, with that of some paragraphs. */
export function compareContent(
  source: readonly SourceStrand[],
  before: readonly Node[],
  paragraphs: readonly PresentParagraph[],
): Comparison {
  const spell = createSpelling();
  const old = before.map((node) => ({ node, text: spell(node) }));
  const present = paragraphs.flatMap((paragraph) =>
    paragraph.nodes.map((node) => ({ node, paragraph, text: spell(node) })),
  );
  const shown = inPlace(old, ({ text }) => text.length);
  return {
    source: inPlace(source, ({ length }) => length).map((span) => ({
      ...span,
      node: span.length > 0 ? overlaps(shown, span.from, span.to)[0]?.range.node : undefined,
    })),
    present: inPlace(present, ({ text }) => text.length),
    common: commonStretches(joinTexts(old), joinTexts(present)).map(
      ({ before: from, after, length }) => ({ from, to: from + length, shift: after - from }),
    ),
  };
}

/** How many characters stand for a strand. */
export function measure(strand: Strand): number {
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

const joinTexts = (pieces: readonly Readonly<{ text: string }>[]) =>
  pieces.map(({ text }) => text).join("");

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

/** Gives each item its place in the text that they make up together. */
function inPlace<Item extends object>(
  items: readonly Item[],
  lengthOf: (item: Item) => number,
): readonly (Item & Range)[] {
  let to = 0;
  return items.map((item) => {
    const from = to;
    to += lengthOf(item);
    return { ...item, from, to };
  });
}

type Overlap<Part extends Range> = Range & Readonly<{ range: Part }>;

/**
 * What the ranges, which stand one behind the other, have between two places. It is asked for every
 * piece of a paragraph, and a book of one single paragraph has thousands.
 */
export function overlaps<Part extends Range>(
  ranges: readonly Part[],
  from: number,
  to: number,
): Overlap<Part>[] {
  let first = 0;
  let end = ranges.length;
  while (first < end) {
    const middle = (first + end) >> 1;
    if ((ranges[middle]?.to ?? 0) <= from) first = middle + 1;
    else end = middle;
  }
  const found: Overlap<Part>[] = [];
  for (let range = ranges[first]; range && range.from < to; range = ranges[++first]) {
    const overlap = { range, from: Math.max(from, range.from), to: Math.min(to, range.to) };
    if (overlap.from < overlap.to) found.push(overlap);
  }
  return found;
}
