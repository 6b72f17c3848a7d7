import type { Node } from "prosemirror-model";
import { commonStretches } from "../../../model/commonStretches";
import type { TextFormatting } from "../../../model/formatting";
import type { ParagraphContent } from "../../../model/paragraph";
import type { Strand } from "../../../model/strands";
import { schema } from "../../schema/schema";
import { commentIdOf, isWriting, noteMarkOf } from "./inlineNodes";
import { convertRunContent, isHidden } from "./inlineToNodes";

/** Content as it was read and as it was shown, and the nodes that are there now. */
export type EditedContent = Readonly<{
  source: readonly SourceStrand[];
  before: readonly (Node | null)[];
  after: readonly (Node | null)[];
}>;

export type SourceStrand = Readonly<{
  /** Null where a paragraph ends; so are the nodes there. */
  strand: Strand | null;
  /** How many characters of the compared text stand for it. */
  length: number;
  /** What its paragraph gave to its run. */
  inherited?: TextFormatting | undefined;
}>;

export function measure(strand: Strand): number {
  if (!strand.run) return SHOWN_ITEMS.has(strand.item.type) ? 1 : 0;
  const { part, run } = strand;
  if (isHidden(run)) return 0;
  return part.type === "text" ? part.text.length : convertRunContent(part, []).length;
}

const SHOWN_ITEMS: ReadonlySet<ParagraphContent["type"]> = new Set([
  "simpleField",
  "complexField",
  "inlineSdt",
  "mathEquation",
] as const);

type Range = Readonly<{ from: number; to: number }>;

/** A node and its place in the compared text; `paragraph` counts those that end before it. */
export type ContentPiece = Range & Readonly<{ node: Node | null; paragraph: number }>;

/** Places are counted in the characters of the text, in `source` and `before` of the old one. */
export type Comparison = Readonly<{
  source: readonly (Range & Omit<SourceStrand, "length">)[];
  before: readonly ContentPiece[];
  after: readonly ContentPiece[];
  /** What both texts have in common: `shift` leads from the old place to the present one. */
  common: readonly (Range & Readonly<{ shift: number }>)[];
  /** The comments for which the source has ranges; also undefined, for no comment. */
  knownComments: ReadonlySet<number | undefined>;
}>;

export function compareContent({ source, before, after }: EditedContent): Comparison {
  const spell = createSpelling();
  const texts = { before: before.map(spell), after: after.map(spell) };
  const stretches = commonStretches(texts.before.join(""), texts.after.join(""));
  return {
    source: spansOf(source),
    before: piecesOf(before, texts.before),
    after: piecesOf(after, texts.after),
    common: stretches.map((stretch) => ({
      from: stretch.before,
      to: stretch.before + stretch.length,
      shift: stretch.after - stretch.before,
    })),
    knownComments: new Set([
      undefined,
      ...before.map((node) => (node?.isText ? commentIdOf(node) : undefined)),
    ]),
  };
}

function spansOf(strands: readonly SourceStrand[]): Comparison["source"] {
  let to = 0;
  return strands.map(({ strand, inherited, length }) => {
    const from = to;
    to += length;
    return { strand, inherited, from, to };
  });
}

function piecesOf(nodes: readonly (Node | null)[], texts: readonly string[]): ContentPiece[] {
  let to = 0;
  let paragraph = 0;
  return nodes.map((node, index) => {
    const from = to;
    to += texts[index]?.length ?? 0;
    return { node, from, to, paragraph: node ? paragraph : paragraph++ };
  });
}

// A character that no text can hold, and halves of characters that count as two.
const PARAGRAPH_END = "\ufdd0";
const FIRST_THING = 0xdc00;
const MAX_THINGS = 0x400;

/** Writes a thing that is no text as one character, the same one for the same thing. */
function createSpelling(): (node: Node | null) => string {
  // By what tells most of them apart: a paragraph can refer to thousands of notes.
  const things = new Map<string, { thing: Node; index: number }[]>();
  let count = 0;
  return (node) => {
    if (!node) return PARAGRAPH_END;
    if (isWriting(node)) return node.text ?? "";
    const name = `${node.type.name} ${noteMarkOf(node)?.attrs.id}`;
    const alike = things.get(name) ?? [];
    things.set(name, alike);
    let known = alike.find(({ thing }) => isSameThing(thing, node));
    if (!known) {
      known = { thing: node, index: count++ };
      alike.push(known);
    }
    return String.fromCharCode(FIRST_THING + (known.index % MAX_THINGS));
  };
}

/** A picture stays the same when its size or place changes; other things show in their attributes. */
function isSameThing(a: Node, b: Node): boolean {
  if (a.type !== b.type) return false;
  const { src, rId } = a.attrs;
  if (a.type === schema.nodes.image) return src === b.attrs.src && rId === b.attrs.rId;
  const note = noteMarkOf(a);
  return note ? note.isInSet(b.marks) : a.hasMarkup(b.type, b.attrs, a.marks);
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
