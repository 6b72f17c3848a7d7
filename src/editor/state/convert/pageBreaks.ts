import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import type { Paragraph, ParagraphContent, Run, RunContent } from "../../../model/paragraph";
import type { Thing } from "../../../model/strands";
import { updateRecord } from "../../../model/updateRecord";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";

// In the file a page break stands inside a paragraph, in the editing document between two.

export const paragraphHasPageBreak = ({ content }: Paragraph): boolean =>
  content.some((item) => item.type === "run" && item.content.some(isPageBreak));

export const isPageBreak = (item: Thing) => item.type === "break" && item.breakType === "page";

/** What stands before, between and behind the page breaks. */
export function splitAtPageBreaks(paragraph: Paragraph): Paragraph[] {
  const parts: ParagraphContent[][] = [[]];
  for (const item of paragraph.content) {
    const [first, ...others] = item.type === "run" ? splitRun(item) : [item];
    if (first) parts.at(-1)?.push(first);
    parts.push(...others.map((other) => [other]));
  }
  return parts.map((content) => ({ ...paragraph, content }));
}

function splitRun(run: Run): Run[] {
  const parts: RunContent[][] = [[]];
  for (const item of run.content) {
    if (isPageBreak(item)) parts.push([]);
    else parts.at(-1)?.push(item);
  }
  return parts.map((content) => ({ ...run, content }));
}

/**
 * Puts page breaks between the nodes of the parts, each a paragraph with its text boxes. Empty
 * parts are left out, unless there is nothing else.
 */
export function joinWithPageBreaks(parts: readonly (readonly [Node, ...Node[]])[]): Node[] {
  const { paragraph, pageBreak } = schema.nodes;
  const nodes: Node[] = [];
  for (const [index, part] of parts.entries()) {
    if (index > 0 && nodes.at(-1)?.type !== pageBreak) nodes.push(pageBreak.create());
    if (part[0].content.size > 0 || part.length > 1) nodes.push(...part);
  }
  const paragraphs = nodes.filter((node) => node.type === paragraph);
  if (paragraphs.length === 0) return [...(parts[0]?.slice(0, 1) ?? []), ...nodes];

  return nodes.map((node) => {
    if (node.type !== paragraph) return node;
    const attrs: Partial<ParagraphAttrs> = {
      ...(node !== paragraphs[0] && { paraId: null, textId: null }),
      ...(node !== paragraphs.at(-1) && { sectionBreakType: null, sectionProperties: null }),
    };
    return withAttrs(node, attrs);
  });
}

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

/**
 * Puts such page breaks at the end of the text before them. In a paragraph of its own a break
 * stands on a line, and the author would find one more than he left.
 */
export function settlePageBreaks(blocks: readonly BlockContent[]): readonly BlockContent[] {
  if (!blocks.some((block) => madePageBreaks.has(block))) return blocks;
  const settled: BlockContent[] = [];
  for (const block of blocks) {
    const before = settled.at(-1);
    if (madePageBreaks.has(block) && before?.type === "paragraph" && !endsPage(before)) {
      const content = [...before.content, pageBreakRun()];
      settled[settled.length - 1] = updateRecord(before, { content });
    } else settled.push(block);
  }
  return settled;
}

function endsPage({ content, sectionProperties }: Paragraph): boolean {
  const last = content.at(-1);
  return (
    sectionProperties !== undefined || (last?.type === "run" && last.content.some(isPageBreak))
  );
}
