import type { HeaderFooter } from "../../model/document";
import type { FlowBlock } from "../flow/flowBlock";
import type { FlowOptions } from "../flow/flowOptions";
import { withoutPlacedPictures } from "../flow/placedPictures";
import { convertStoredContent, lookAlike } from "../flow/storedContent";
import type { BlockMeasure } from "./blockMeasure";
import { measureBlock } from "./measureBlock";
import { stackBlocks } from "./stackBlocks";

/** The running header or footer: its blocks, measured without the pictures they place freely. */
export interface HeaderFooterContent {
  blocks: readonly FlowBlock[];
  measures: readonly BlockMeasure[];
  /** Pixels. */
  height: number;
  /** For which it is measured. */
  contentWidth?: number;
}

interface ConvertedHeaderFooter {
  options: FlowOptions;
  blocks: readonly FlowBlock[];
  /** The blocks without the pictures that have a place of their own: those take no room. */
  measured: readonly FlowBlock[];
}

// Every layout asks for them, and the measures of the same blocks are found again.
const conversions = new WeakMap<HeaderFooter, ConvertedHeaderFooter>();

/** Undefined when there is nothing to print. */
export function convertHeaderFooterToContent(
  headerFooter: HeaderFooter | null | undefined,
  contentWidth: number,
  options: FlowOptions = {},
): HeaderFooterContent | undefined {
  if (!headerFooter || headerFooter.content.length === 0) return undefined;
  let conversion = conversions.get(headerFooter);
  if (!conversion || !lookAlike(conversion.options, options)) {
    const blocks = convertStoredContent(headerFooter.content, options);
    for (const [index, block] of blocks.entries()) block.id = String(index);
    conversion = { options, blocks, measured: blocks.map(withoutPlacedPictures) };
    conversions.set(headerFooter, conversion);
  }
  return measureContent(conversion.blocks, conversion.measured, contentWidth);
}

/** The same header or footer on pages of another width. */
export function fitHeaderFooter(
  content: HeaderFooterContent,
  contentWidth: number,
): HeaderFooterContent {
  const { blocks, contentWidth: measuredWidth = contentWidth } = content;
  if (measuredWidth === contentWidth) return content;
  return measureContent(blocks, blocks.map(withoutPlacedPictures), contentWidth);
}

function measureContent(
  blocks: readonly FlowBlock[],
  measured: readonly FlowBlock[],
  contentWidth: number,
): HeaderFooterContent {
  const measures = measured.map((block) => measureBlock(block, contentWidth));
  return { blocks, measures, height: stackBlocks(blocks, measures).height, contentWidth };
}
