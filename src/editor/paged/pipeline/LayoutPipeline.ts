import type { Node } from "prosemirror-model";
import type { FlowBlock } from "../../../layout/flow/flowBlock";
import { FlowBlockCache } from "../../../layout/flow/toFlowBlocks";
import type { BlockMeasure } from "../../../layout/measure/blockMeasure";
import type { HeaderFooterContent } from "../../../layout/measure/headerFooterContent";
import { convertHeaderFooterToContent } from "../../../layout/measure/headerFooterContent";
import { clearAllCaches } from "../../../layout/measure/measureCache";
import { resetCanvasContext } from "../../../layout/measure/textMetrics";
import type { DocumentLayout } from "../../../layout/paginate/documentLayout";
import { buildFootnoteRenderItems, getFootnoteNumbers } from "../../../layout/paginate/footnotes";
import { getMargins, getPageSize } from "../../../layout/paginate/pageGeometry";
import { listNumberedPages } from "../../../layout/paginate/pageNumbers";
import {
  getContentWidth,
  getTextBox,
  listPageSections,
  listPageSetups,
} from "../../../layout/paginate/pageSections";
import type { MeasuredBlocks } from "../../../layout/paginate/samePlacement";
import { createBlockLookup } from "../../../layout/paint/blockLookup";
import type { RenderPagesOptions } from "../../../layout/paint/paintedPage";
import { renderPages } from "../../../layout/paint/renderPages";
import type { Document, HeaderFooter } from "../../../model/document";
import type { SectionProperties } from "../../../model/section";
import type { Theme } from "../../../model/theme";
import { FootnotePagination, type PagesWithNotes } from "./FootnotePagination";
import { findChangedBlocks } from "./findChangedBlocks";
import { TextMeasurer } from "./TextMeasurer";
import { type Reach, reachFurther, takeBeginning } from "./takeBeginning";
import { timeStep } from "./timeStep";

/** What the pages depend on besides the text. */
export interface LayoutSetup {
  document: Document | null;
  theme?: Theme | null;
  sectionProperties?: SectionProperties | null;
  headerContent?: HeaderFooter | null;
  footerContent?: HeaderFooter | null;
  pageGap: number;
}

/** Blocks that fill more pages than a window shows. */
const FIRST_BLOCKS = 60;
/** Laid out in a few milliseconds. */
const BLOCKS_PER_STEP = 50;
/** Made in a few milliseconds. */
const PAGES_PER_STEP = 150;
/** Milliseconds from which a step is reported as slow. */
const SLOW_STEP_MS = 500;
const SLOW_MEASURING_MS = 1000;
const SLOW_RUN_MS = 2000;
const MAX_ROUNDS = 20;
const NOTHING: Reach = { blocks: 0, pieces: 0 };
const ALL: Reach = { blocks: Number.POSITIVE_INFINITY, pieces: 0 };

/**
 * Makes pages of the text, again after every change. A node that is still the same keeps its block,
 * its measure, its place and its painted elements, so that a run costs what has changed.
 */
export class LayoutPipeline {
  layout: DocumentLayout | null = null;
  blocks: readonly FlowBlock[] = [];
  /** One for each block, in the same order. */
  measures: readonly BlockMeasure[] = [];

  /** So much of the text has pages: at first only the beginning. */
  private reach: Reach | undefined;
  /** Less as long as only the first page has been read. */
  private laidOut = NOTHING;
  private readonly flowBlocks = new FlowBlockCache();
  private readonly measurer = new TextMeasurer();
  private readonly pagination = new FootnotePagination();
  private painted: MeasuredBlocks = { blocks: [], measures: [] };
  /** What the pages now show was made from these. */
  private inputs: readonly unknown[] = [];

  /** Whether all of the text has pages. */
  get isWhole(): boolean {
    return this.reach === ALL;
  }

  /** Lays out some more of the text. The pages come many at a time; the last ones with the next run. */
  goOn(doc: Node, setup: LayoutSetup, container: HTMLElement | null): void {
    this.inputs = [];
    this.reach = reachFurther(doc, this.laidOut, BLOCKS_PER_STEP);
    const pages = this.layOut(doc, setup);
    const shown = container?.childElementCount ?? 0;
    if (container && pages.layout.pages.length >= shown + PAGES_PER_STEP) {
      this.paint(container, pages, setup);
    }
  }

  /**
   * `onLayout` is told the number of pages before they are painted. The result is false when they
   * show all that already, and nothing had to be painted.
   */
  run(
    doc: Node,
    setup: LayoutSetup,
    container: HTMLElement | null,
    onLayout: (pageCount: number) => void,
  ): boolean {
    const inputs = [doc, container, ...readInputs(setup)];
    if (this.layout && inputs.every((input, index) => input === this.inputs[index])) {
      onLayout(this.layout.pages.length);
      return false;
    }
    const countAll = () =>
      ` total (${this.blocks.length} blocks, ${this.measures.length} measures)`;
    const runAll = () => {
      const pages = this.layOut(doc, setup);
      onLayout(pages.layout.pages.length);
      if (container) this.paint(container, pages, setup);
    };
    this.inputs = [];
    timeStep("Layout pipeline", SLOW_RUN_MS, runAll, countAll);
    this.inputs = inputs;
    return true;
  }

  /** Lets the next run measure everything anew, because letters have other widths now. */
  forgetMeasures(): void {
    this.inputs = [];
    this.measurer.forget();
    resetCanvasContext();
    clearAllCaches();
  }

  private layOut(text: Node, pageSetup: LayoutSetup): LaidOutPages {
    // The beginning of a text that is still being read is not all of it.
    const isComplete = !pageSetup.document?.isBeginning;
    this.reach ??= reachFurther(text, NOTHING, FIRST_BLOCKS);
    const isAll = this.reach.blocks >= text.childCount;
    if (isComplete && isAll) this.reach = ALL;
    const { doc, setup } = takeBeginning(text, this.reach, pageSetup);
    this.laidOut = isAll ? { blocks: text.childCount, pieces: 0 } : this.reach;
    const { footnotes = [] } = setup.document?.package ?? {};
    const look = readLook(setup);
    const countBlocks = () => ` (${this.blocks.length} blocks)`;

    const convert = () => this.flowBlocks.update(doc, readTextLook(setup));
    this.blocks = timeStep("toFlowBlocks", SLOW_STEP_MS, convert, countBlocks);
    const widths = listSections(this.blocks, setup);
    const measure = () => this.measurer.update(this.blocks, widths);
    this.measures = timeStep("measureBlocks", SLOW_MEASURING_MS, measure, countBlocks);

    const contentWidth = widths.at(-1)?.contentWidth ?? 0;
    const headerContent = convertHeaderFooterToContent(setup.headerContent, contentWidth, look);
    const footerContent = convertHeaderFooterToContent(setup.footerContent, contentWidth, look);
    const running = { headerContent, footerContent };
    const sections = listPageSections(this.blocks, setup.sectionProperties, running);
    const paginate = () =>
      this.pagination.update(
        this,
        {
          pageSize: getPageSize(setup.sectionProperties),
          sections,
          pageGap: setup.pageGap,
          unmovedBlocks: this.flowBlocks.unmovedCount,
          movedAlikeFrom: this.flowBlocks.movedAlikeFrom,
        },
        { footnotes, widths, ...look },
      );
    const countPages = ({ layout }: PagesWithNotes) => ` (${layout.pages.length} pages)`;
    let pages = timeStep("layoutDocument", SLOW_STEP_MS, paginate, countPages);
    // Where a page ends decides which lines make way for a picture, and these where it ends.
    for (
      let round = 0;
      round < MAX_ROUNDS && this.measurer.followPages(pages.layout, widths);
      round++
    ) {
      this.measures = measure();
      pages = paginate();
    }
    const numberedPages = listNumberedPages(pages.layout.pages, this.blocks, sections);
    const layout = { ...pages.layout, numberedPages };
    this.layout = layout;
    return { ...pages, ...running, layout };
  }

  private paint(
    container: HTMLElement,
    { layout, idsByPage, contents, headerContent, footerContent }: LaidOutPages,
    { document, theme, sectionProperties, pageGap }: LayoutSetup,
  ): void {
    const { blocks, measures } = this;
    const options: RenderPagesOptions = {
      pageGap,
      showShadow: true,
      // White where no theme reaches: in the window of the printed pages.
      pageBackground: "var(--doc-paper, #fff)",
      blockLookup: createBlockLookup(blocks, measures),
      changedBlockIndices: findChangedBlocks(this, this.painted),
      headerContent,
      footerContent,
      pageBorders: sectionProperties?.pageBorders,
      theme: theme ?? undefined,
      footnotesByPage: document
        ? buildFootnoteRenderItems(idsByPage, contents, document)
        : undefined,
      footnoteNumbers: getFootnoteNumbers(contents),
      numberedPages: layout.numberedPages,
    };
    timeStep("renderPages", SLOW_STEP_MS, () => renderPages(layout.pages, container, options));
    this.painted = { blocks, measures };
  }
}

interface LaidOutPages extends PagesWithNotes {
  headerContent?: HeaderFooterContent;
  footerContent?: HeaderFooterContent;
}

/** How wide the text is in each section. */
const listSections = (blocks: readonly FlowBlock[], { sectionProperties }: LayoutSetup) =>
  listPageSections(blocks, sectionProperties).map((section) => ({
    end: section.end,
    contentWidth: getContentWidth(section),
    text: getTextBox(section),
  }));

/** What the look of the text depends on besides the text. */
function readLook({ document, theme }: LayoutSetup) {
  const { numbering, styles, layoutSettings: settings } = document?.package ?? {};
  return { styles, theme, numbering, settings };
}

const readTextLook = (setup: LayoutSetup) => ({
  ...readLook(setup),
  pageContentHeight: getMostHeight(setup),
});

/** Of the text on the highest pages: no picture is higher. */
function getMostHeight({ document, sectionProperties }: LayoutSetup): number {
  const setups = listPageSetups(document?.package.document ?? {}, sectionProperties);
  const heights = setups.map((section) => {
    const { top, bottom } = getMargins(section);
    return getPageSize(section).h - top - bottom;
  });
  return Math.max(...heights);
}

/** Of the document only what the pages show: the host brings a new one after every change. */
const readInputs = ({ document, ...setup }: LayoutSetup): readonly unknown[] => [
  document?.package.numbering,
  document?.package.footnotes,
  document?.package.styles,
  document?.package.layoutSettings,
  setup.theme,
  setup.sectionProperties,
  setup.headerContent,
  setup.footerContent,
  setup.pageGap,
];
