import type { Node } from "prosemirror-model";
import type { TextFormatting } from "../../../model/formatting";
import type { Inline } from "../../../model/inlines";
import { cutText } from "../../../model/keptText";
import type { ParagraphContent } from "../../../model/paragraph";
import { sum } from "../../../model/sum";
import { schema } from "../../schema/schema";
import { commonText, lengthOf } from "./commonText";
import { convertRunContent, isHidden } from "./inlineToNodes";
import { isPageBreak } from "./pageBreaks";
import type { ParagraphContext } from "./updateInline";

/** An inline as read. */
export type SourceInline = Readonly<{
  inline: Inline;
  /** How many characters of the compared text stand for it. */
  length: number;
  /** What its paragraph gave to its run. */
  inherited: TextFormatting | undefined;
  /** What showed it; nothing for what was not shown. */
  node?: Node | undefined;
}>;

/** The inline nodes that a paragraph has now. */
export type EditedParagraph = ParagraphContext & Readonly<{ nodes: readonly Node[] }>;

/** What a node shows from one of its characters to another. */
export type NodeSlice = Readonly<{
  node: Node;
  from: number;
  to: number;
  paragraph: EditedParagraph;
  /** What it was, between two places in the old text; new text was nothing. */
  old?: Readonly<{ inline: Inline; inherited: TextFormatting | undefined; node: Node }> &
    Readonly<{ from: number; to: number }>;
}>;

/**
 * Compares content as it was read with that of some paragraphs. All that these show comes back in slices, of
 * which each stood in one inline or is new.
 */
export function compareContent(
  source: readonly SourceInline[],
  before: readonly Node[],
  paragraphs: readonly EditedParagraph[],
): NodeSlice[] {
  const present = paragraphs.flatMap((paragraph) =>
    paragraph.nodes.map((node) => ({ node, paragraph, length: lengthOf(node) })),
  );
  const [findInline, findNode] = [createFinder(source), createFinder(present)];
  /** What stood at a place in the old text, up to `end` at most. */
  const findOld = (from: number, end: number): NodeSlice["old"] => {
    const found = findInline(from);
    const { inline, inherited, node } = found?.item ?? {};
    if (!found || !inline || !node) return undefined;
    const to = Math.min(end, found.end);
    return {
      inline: cutInline(inline, from - found.start, to - found.start),
      inherited,
      node,
      from,
      to,
    };
  };
  const slices: NodeSlice[] = [];
  let at = 0;
  /** Adds the slices up to `end`; what is not new stood `shift` characters further to the left. */
  const addUpTo = (end: number, shift?: number) => {
    for (let shown = findNode(at); shown && at < end; shown = findNode(at)) {
      const { start } = shown;
      const { node, paragraph } = shown.item;
      const last = Math.min(end, shown.end);
      const old = shift === undefined ? undefined : findOld(at - shift, last - shift);
      const to = old ? at + old.to - old.from : last;
      slices.push({ node, paragraph, from: at - start, to: to - start, ...(old && { old }) });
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
  return slices;
}

const cutInline = (inline: Inline, from: number, to: number): Inline =>
  inline.run && inline.item.type === "text"
    ? { ...inline, item: cutText(inline.item, from, to) }
    : inline;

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

/** The inlines of content that `nodes` showed, in order. */
export function matchNodes(
  inlines: readonly Inline[],
  nodes: readonly Node[],
  inherited: TextFormatting | undefined,
): SourceInline[] {
  const findNode = createFinder(nodes.map((node) => ({ node, length: lengthOf(node) })));
  let at = 0;
  return inlines.map((inline) => {
    const node = findNode(at)?.item.node;
    const length = node ? measure(inline, node) : 0;
    at += length;
    return { inline, length, inherited, ...(length > 0 && { node }) };
  });
}

/** How many characters stand for an inline that begins in a node. */
function measure(inline: Inline, node: Node): number {
  // Page breaks in a row are one node.
  if (isPageBreak(inline)) return Number(node.type === schema.nodes.pageBreak);
  if (!inline.run) return SHOWN_ITEMS.has(inline.item.type) ? 1 : 0;
  const { item, run } = inline;
  if (isHidden(run)) return 0;
  return item.type === "text" ? item.text.length : convertRunContent(item, []).length;
}

const SHOWN_ITEMS: ReadonlySet<ParagraphContent["type"]> = new Set([
  "simpleField",
  "complexField",
  "inlineSdt",
  "mathEquation",
] as const);
