/*
 * Turns a header or footer into paragraph blocks with their measures and summed height. The
 * conversion does not depend on the width, so it is kept per header or footer object, while
 * measuring is asked for on each call. Two lists of equal length and order come out of it: the
 * full blocks are handed on, the ones without positioned pictures give the measures.
 */
import type { HeaderFooter } from "../model/document";
import { convertDocumentRunsToFlowRuns } from "./documentRuns";
import type { FlowParagraphAttrs, ParagraphBlock } from "./flowBlock";
import { getTotalHeight, measureBlock } from "./measureBlock";
import type { HeaderFooterContent } from "./paintedPage";

interface ConvertedHeaderFooter {
  blocks: readonly ParagraphBlock[];
  /** The blocks without the pictures that have a place of their own: those take no room. */
  measured: readonly ParagraphBlock[];
}

// Every layout asks for them, and the measures of the same blocks are found again.
const conversions = new WeakMap<HeaderFooter, ConvertedHeaderFooter>();

/** Undefined when there is nothing to print. */
export function convertHeaderFooterToContent(
  headerFooter: HeaderFooter | null | undefined,
  contentWidth: number,
): HeaderFooterContent | undefined {
  if (!headerFooter) return undefined;
  // The key is the object itself, so content changed in place would still yield the old blocks; a
  // change needs a new object.
  const conversion = conversions.get(headerFooter) ?? convertBlocks(headerFooter);
  conversions.set(headerFooter, conversion);
  const { blocks, measured } = conversion;
  if (blocks.length === 0) return undefined;
  const measures = measured.map((block) => measureBlock(block, contentWidth));
  const height = measures.reduce((sum, measure) => sum + getTotalHeight(measure), 0);
  return { blocks, measures, height };
}

function convertBlocks({ content }: HeaderFooter): ConvertedHeaderFooter {
  const blocks: ParagraphBlock[] = [];
  for (const item of content) {
    if (item.type !== "paragraph") continue;
    const runs = convertDocumentRunsToFlowRuns(item.content);
    if (runs.length === 0) continue;
    // The id counts kept paragraphs only: behind a table and an empty paragraph, the first one
    // with runs still gets "0".
    const block: ParagraphBlock = { kind: "paragraph", id: String(blocks.length), runs };
    const alignment = ALIGNMENTS.get(item.formatting?.alignment ?? "");
    if (alignment) block.attrs = { alignment };
    blocks.push(block);
  }
  return { blocks, measured: blocks.map(withoutPlacedImages) };
}

const ALIGNMENTS = new Map<string, FlowParagraphAttrs["alignment"]>([
  ["left", "left"],
  ["center", "center"],
  ["right", "right"],
  ["both", "justify"],
  ["justify", "justify"],
]);

/**
 * A paragraph of nothing but positioned pictures keeps one empty text run, so its measure stays at
 * the same index as its block.
 */
function withoutPlacedImages(block: ParagraphBlock): ParagraphBlock {
  const runs = block.runs.filter((run) => run.kind !== "image" || !run.position);
  if (runs.length === block.runs.length) return block;
  return { ...block, runs: runs.length > 0 ? runs : [{ kind: "text", text: "" }] };
}
