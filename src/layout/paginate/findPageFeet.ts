/*
 * Tells how far below the top of its anchor block the text of a page ends, for those floating
 * objects whose bottom lies deeper than that. The zones come section by section, with anchors
 * counted from the section's start, so that start is added before each is looked up in the
 * finished layout. Where no foot can be told the distance is infinite, and the object stays out of
 * the map.
 */
import { getLinesHeight } from "../measure/blockMeasure";
import { extractFloatingZones } from "../measure/extractFloatingZones";
import { getTotalHeight } from "../measure/measureBlock";
import type { PageFeet } from "../measure/measureBlocks";
import type { SectionWidth } from "../measure/measureSections";
import type { DocumentLayout } from "./documentLayout";
import type { MeasuredBlocks } from "./samePlacement";

/** Where the page ends beside those floating objects that reach over its foot. */
export function findPageFeet(
  { pages }: DocumentLayout,
  { blocks, measures }: MeasuredBlocks,
  sections: readonly SectionWidth[],
): PageFeet {
  const feet = new Map<string, number>();
  let start = 0;
  for (const { end, contentWidth, corner } of sections) {
    const zones = extractFloatingZones(blocks.slice(start, end), contentWidth, corner);
    for (const { anchorBlockIndex, bottomY } of zones) {
      const foot = findFoot(start + anchorBlockIndex);
      if (foot < bottomY) feet.set(blocks[start + anchorBlockIndex]!.id, foot);
    }
    start = end;
  }
  return feet;

  /** Pixels from the top of the block to the end of the text on its page. */
  function findFoot(anchor: number): number {
    const { pmStart = 0 } = blocks[anchor] ?? {};
    const pageIndex = pages.findLastIndex(({ fragments: [first] }) => {
      const from = first?.pmStart ?? Number.POSITIVE_INFINITY;
      const continues = first?.kind === "paragraph" && first.continuesFromPrev;
      // Every fragment bears the start of its whole block. A page that opens with the rest of a
      // paragraph is therefore not the one on which that paragraph begins, and an anchor with the
      // same start belongs to an earlier page.
      return continues ? from < pmStart : from <= pmStart;
    });
    const last = pages[pageIndex]?.fragments.findLast(({ kind }) => kind === "paragraph");
    if (last?.kind !== "paragraph" || pageIndex === pages.length - 1)
      return Number.POSITIVE_INFINITY;
    let y = 0;
    // Blocks between the anchor and the page's last paragraph count in full, that paragraph only
    // down to its last line on this page.
    for (let index = anchor; index < blocks.length; index++) {
      const measure = measures[index];
      if (blocks[index]?.id === last.blockId) {
        return measure?.kind === "paragraph"
          ? y + getLinesHeight(measure.lines, 0, last.toLine)
          : y;
      }
      if (measure) y += getTotalHeight(measure);
    }
    return Number.POSITIVE_INFINITY;
  }
}
