import type { DocumentLayout } from "../../layout/documentLayout";
import {
  buildFootnoteContentMap,
  calculateFootnoteReservedHeights,
  collectFootnoteRefs,
  type FootnoteContent,
  mapFootnotesToPages,
} from "../../layout/footnotes";
import { IncrementalLayout } from "../../layout/IncrementalLayout";
import type { LayoutOptions } from "../../layout/layoutDocument";
import type { MeasuredBlocks } from "../../layout/samePlacement";
import type { Footnote } from "../../model/document";

export interface PagesWithNotes {
  layout: DocumentLayout;
  /** By page number the ids of the notes at its foot. */
  idsByPage: ReadonlyMap<number, readonly number[]>;
  contents: ReadonlyMap<number, FootnoteContent>;
}

/**
 * Places the text on pages with room for their footnotes. A first pass finds out which notes each
 * page needs, a second one keeps their room free; a note whose reference then moves on gets none.
 */
export class FootnotePagination {
  // Each goes on from what it laid out last: a key press costs both only the changed pages.
  private readonly withoutNotes = new IncrementalLayout();
  private readonly withNotes = new IncrementalLayout();

  update(
    { blocks, measures }: MeasuredBlocks,
    options: LayoutOptions,
    { footnotes, contentWidth }: { footnotes: readonly Footnote[]; contentWidth: number },
  ): PagesWithNotes {
    const layout = this.withoutNotes.update(blocks, measures, options);
    const references = footnotes.length > 0 ? collectFootnoteRefs(blocks) : [];
    const contents = buildFootnoteContentMap(footnotes, references, contentWidth);
    const idsByPage = mapFootnotesToPages(layout.pages, references);
    const reserves = calculateFootnoteReservedHeights(idsByPage, contents);
    if (reserves.size === 0) return { layout, idsByPage, contents };

    const roomy = this.withNotes.update(blocks, measures, {
      ...options,
      footnoteReservedHeights: reserves,
    });
    const finalIdsByPage = mapFootnotesToPages(roomy.pages, references);
    for (const page of roomy.pages) page.footnoteIds = finalIdsByPage.get(page.number);
    return { layout: roomy, idsByPage: finalIdsByPage, contents };
  }
}
