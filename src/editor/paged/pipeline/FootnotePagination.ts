import type { FlowOptions } from "../../../layout/flow/flowOptions";
import type { SectionWidth } from "../../../layout/measure/measureSections";
import type { DocumentLayout } from "../../../layout/paginate/documentLayout";
import {
  buildFootnoteContentMap,
  collectFootnoteRefs,
  type FootnoteContent,
  getFootnoteHeights,
  mapFootnotesToPages,
} from "../../../layout/paginate/footnotes";
import { IncrementalLayout } from "../../../layout/paginate/IncrementalLayout";
import type { LayoutOptions } from "../../../layout/paginate/layoutDocument";
import type { MeasuredBlocks } from "../../../layout/paginate/samePlacement";
import type { Footnote } from "../../../model/document";

export interface PagesWithNotes {
  layout: DocumentLayout;
  /** By page number the ids of the notes at its foot. */
  idsByPage: ReadonlyMap<number, readonly number[]>;
  contents: ReadonlyMap<number, FootnoteContent>;
}

/** What the notes are made of, and how wide their columns are. */
export interface NoteOptions extends FlowOptions {
  footnotes: readonly Footnote[];
  widths: readonly SectionWidth[];
}

/** Places the text on pages, each with room for the notes to which it refers. */
export class FootnotePagination {
  // Goes on from what it laid out last: a key press costs only the changed pages.
  private readonly pages = new IncrementalLayout();

  update(
    { blocks, measures }: MeasuredBlocks,
    options: LayoutOptions,
    { footnotes, widths, ...look }: NoteOptions,
  ): PagesWithNotes {
    const references = footnotes.length > 0 ? collectFootnoteRefs(blocks) : [];
    const contents = buildFootnoteContentMap(footnotes, references, widths, look);
    const footnoteHeights = getFootnoteHeights(contents);
    const layout = this.pages.update(blocks, measures, { ...options, footnoteHeights });
    const idsByPage = mapFootnotesToPages(layout.pages, references);
    for (const page of layout.pages) page.footnoteIds = idsByPage.get(page.number);
    return { layout, idsByPage, contents };
  }
}
