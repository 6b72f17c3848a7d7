import { findDifference } from "../../../layout/flow/findDifference";
import type { FlowBlock } from "../../../layout/flow/flowBlock";
import { extractFloatingZones } from "../../../layout/measure/extractFloatingZones";
import { measureSections, type SectionWidth } from "../../../layout/measure/measureSections";
import type { DocumentLayout } from "../../../layout/paginate/documentLayout";
import { ObjectPageFinder } from "../../../layout/paginate/ObjectPageFinder";
import type { MeasuredBlocks } from "../../../layout/paginate/samePlacement";

const NOTHING: MeasuredBlocks = { blocks: [], measures: [] };

/**
 * Measures a text again and again while it is written, with the results of `measureBlocks`. Only the
 * blocks from the first changed one to the last are measured, unless text flows around something.
 */
export class TextMeasurer {
  private last = NOTHING;
  /** Of the sections. */
  private widths = "";
  private hasFloating = false;
  private readonly objects = new ObjectPageFinder();

  /** Whether other lines are narrow on these pages than were when they were measured. */
  followPages(layout: DocumentLayout, sections: readonly SectionWidth[]): boolean {
    return this.hasFloating && this.objects.follow(layout, this.last, sections);
  }

  update(
    blocks: readonly FlowBlock[],
    sections: readonly SectionWidth[],
  ): MeasuredBlocks["measures"] {
    const widths = JSON.stringify(sections.map(({ end, ...column }) => column));
    if (widths !== this.widths) this.last = NOTHING;
    const { start, end, endBefore } = findDifference(blocks, this.last.blocks);
    const changed = blocks.slice(start, end);
    // Whether something floats does not depend on the width of its column.
    const holdsFloating = (some: readonly FlowBlock[]) =>
      extractFloatingZones(some, sections[0]?.contentWidth ?? 0).length > 0;
    // What floated until now has narrowed the lines of others as well.
    const isAllNew = this.hasFloating || holdsFloating(changed);
    this.hasFloating = isAllNew && holdsFloating(blocks);

    const { measures } = this.last;
    this.last = {
      blocks,
      measures: isAllNew
        ? this.objects.markPageStarts(
            blocks,
            measureSections(blocks, sections, { pages: this.objects.pages }),
          )
        : [
            ...measures.slice(0, start),
            ...measureSections(blocks, sections, { from: start, to: end }),
            ...measures.slice(endBefore),
          ],
    };
    this.widths = widths;
    return this.last.measures;
  }

  /** Lets the next call measure everything anew. */
  forget(): void {
    this.last = NOTHING;
  }
}
