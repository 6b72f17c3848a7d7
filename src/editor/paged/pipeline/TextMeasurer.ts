import { findDifference } from "../../../layout/flow/findDifference";
import type { FlowBlock } from "../../../layout/flow/flowBlock";
import { extractFloatingZones } from "../../../layout/measure/extractFloatingZones";
import { measureBlocks } from "../../../layout/measure/measureBlocks";
import type { MeasuredBlocks } from "../../../layout/paginate/samePlacement";

const NOTHING: MeasuredBlocks = { blocks: [], measures: [] };

/**
 * Measures a text again and again while it is written, with the results of `measureBlocks`. Only the
 * blocks from the first changed one to the last are measured, unless text flows around something.
 */
export class TextMeasurer {
  private last = NOTHING;
  private contentWidth = 0;
  private hasFloating = false;

  update(blocks: readonly FlowBlock[], contentWidth: number): MeasuredBlocks["measures"] {
    if (contentWidth !== this.contentWidth) this.last = NOTHING;
    const { start, end, endBefore } = findDifference(blocks, this.last.blocks);
    const changed = blocks.slice(start, end);
    const holdsFloating = (some: readonly FlowBlock[]) =>
      extractFloatingZones(some, contentWidth).length > 0;
    // What floated until now has narrowed the lines of others as well.
    const isAllNew = this.hasFloating || holdsFloating(changed);
    this.hasFloating = isAllNew && holdsFloating(blocks);

    const { measures } = this.last;
    this.last = {
      blocks,
      measures: isAllNew
        ? measureBlocks(blocks, contentWidth)
        : [
            ...measures.slice(0, start),
            ...measureBlocks(changed, contentWidth),
            ...measures.slice(endBefore),
          ],
    };
    this.contentWidth = contentWidth;
    return this.last.measures;
  }

  /** Lets the next call measure everything anew. */
  forget(): void {
    this.last = NOTHING;
  }
}
