import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import type { ParagraphFormatting } from "../../../model/formatting";
import { flattenContent, type Inline, type InlineItem, nestContent } from "../../../model/inlines";
import {
  type Change,
  isTrackedChange,
  type Paragraph,
  type ParagraphContent,
  type Run,
} from "../../../model/paragraph";
import type { SectionProperties } from "../../../model/section";
import { updateRecord } from "../../../model/updateRecord";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { markChangeOf } from "./openChanges";

// In the file a page break stands inside a paragraph, in the editing document between two.

export const paragraphHasPageBreak = ({ content }: Paragraph): boolean => content.some(holdsBreak);

function holdsBreak(item: ParagraphContent | undefined): boolean {
  if (item?.type === "run") return item.content.some(isBreakOfPage);
  return item !== undefined && isTrackedChange(item) && item.content.some(holdsBreak);
}

const isBreakOfPage = (item: InlineItem) => item.type === "break" && item.breakType === "page";

/** Those in links are no page breaks here. */
export const isPageBreak = ({ item, link }: Inline) => !link && isBreakOfPage(item);

/** What stands before, between and behind the page breaks. */
export function splitAtPageBreaks(paragraph: Paragraph): Paragraph[] {
  const parts: Inline[][] = [[]];
  for (const inline of flattenContent(paragraph.content)) {
    if (isPageBreak(inline)) parts.push([]);
    else parts.at(-1)?.push(inline);
  }
  return parts.map((inlines) => ({ ...paragraph, content: nestContent(inlines) }));
}

/**
 * Puts the page breaks of a paragraph between the nodes of its parts, each a paragraph with its text boxes. Empty
 * parts are left out, unless there is nothing else and the paragraph takes a line.
 */
export function joinWithPageBreaks(
  parts: readonly (readonly [Node, ...Node[]])[],
  { content, formatting, sectionProperties, markChanges }: Paragraph,
): Node[] {
  const { paragraph, pageBreak } = schema.nodes;
  const breaks = flattenContent(content).filter(isPageBreak);
  const nodes: Node[] = [];
  for (const [index, part] of parts.entries()) {
    if (index > 0 && nodes.at(-1)?.type !== pageBreak) {
      nodes.push(createPageBreak(breaks[index - 1]?.changes));
    }
    if (part[0].content.size > 0 || part.length > 1) nodes.push(...part);
  }
  const paragraphs = nodes.filter((node) => node.type === paragraph);
  if (paragraphs.length === 0) {
    const isLine = !formatting?.runProperties?.hidden || sectionProperties || markChanges;
    return isLine ? [...(parts[0]?.slice(0, 1) ?? []), ...nodes] : nodes;
  }

  return nodes.map((node) => {
    if (node.type !== paragraph) return node;
    const attrs: Partial<ParagraphAttrs> = {
      ...(node !== paragraphs[0] && { paraId: null, textId: null }),
      ...(node !== paragraphs.at(-1) && {
        markChange: null,
        sectionBreakType: null,
        sectionProperties: null,
      }),
    };
    return withAttrs(node, attrs);
  });
}

const createPageBreak = (changes: readonly Change[] | undefined): Node =>
  schema.nodes.pageBreak.create(changes && { markChange: markChangeOf(changes), _origins: [{}] });

/** Sections with a page break at their end, before one that begins a page itself. */
const brokenSections = new WeakSet<SectionProperties>();
const lastBreak = schema.nodes.pageBreak.create();

/** Leaves out the page break at the end of such a section: behind its paragraph it would begin one page more. */
export function joinWithSectionBreak(nodes: readonly Node[]): readonly Node[] {
  const last = nodes.at(-1);
  if (last?.type !== schema.nodes.pageBreak || last.attrs.markChange) return nodes;
  const end = nodes.findLast(({ type }) => type === schema.nodes.paragraph);
  const section = end && beginsPage(end) && paragraphAttrs(end).sectionProperties;
  if (!section) return nodes;
  brokenSections.add(section);
  return nodes.slice(0, -1);
}

/** The page break that was left out behind a paragraph, if any. */
export function lastBreakOf(paragraph: Node): readonly Node[] {
  const { sectionProperties } = paragraphAttrs(paragraph);
  const isBroken = sectionProperties && brokenSections.has(sectionProperties);
  return isBroken && beginsPage(paragraph) ? [lastBreak] : [];
}

const beginsPage = (paragraph: Node) => {
  const { sectionBreakType } = paragraphAttrs(paragraph);
  return sectionBreakType !== null && sectionBreakType !== "continuous";
};

export const withAttrs = (node: Node, attrs: Partial<ParagraphAttrs>): Node =>
  node.type.create({ ...node.attrs, ...attrs }, node.content, node.marks);

const pageBreakRun = (): Run => ({
  type: "run",
  content: [{ type: "break", breakType: "page" }],
});

const madePageBreaks = new WeakSet<BlockContent>();

/** For a page break that has no paragraph. */
export function createPageBreakParagraph(): Paragraph {
  const paragraph: Paragraph = { type: "paragraph", content: [pageBreakRun()] };
  madePageBreaks.add(paragraph);
  return paragraph;
}

/** The hidden end of a paragraph takes no line, in print neither. */
const WITHOUT_LINE: ParagraphFormatting = { runProperties: { hidden: true } };

/**
 * Puts such page breaks at the end of the text before them, or at the start of the book into that behind. In a
 * paragraph of its own a break stands on a line, and the author would find one more than he left. In an empty one
 * it would stand behind the line, not before.
 */
export function placePageBreaks(blocks: readonly BlockContent[]): readonly BlockContent[] {
  const made = blocks.flatMap((block, index) => (madePageBreaks.has(block) ? index : []));
  if (made.length === 0) return blocks;
  const placed = [...blocks];
  for (const index of made.reverse()) {
    const [before, block, behind] = [placed[index - 1], placed[index], placed[index + 1]];
    if (hasRoom(before, -1) && !before.sectionProperties) {
      const content = [...before.content, pageBreakRun()];
      placed.splice(index - 1, 2, updateRecord(before, { content }));
    } else if (before && block?.type === "paragraph") {
      placed[index] = updateRecord(block, { formatting: WITHOUT_LINE });
      // The number of a list item would stand before the break.
    } else if (hasRoom(behind, 0) && behind.content.length > 0 && !behind.formatting?.numPr) {
      const content = [pageBreakRun(), ...behind.content];
      placed.splice(index, 2, updateRecord(behind, { content }));
    }
  }
  return placed;
}

/** Breaks in a row would be one. */
const hasRoom = (block: BlockContent | undefined, end: 0 | -1): block is Paragraph =>
  block?.type === "paragraph" && !holdsBreak(block.content.at(end));
