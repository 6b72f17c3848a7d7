// What travels between the page and Pagewright, an engine outside this program that lays out plain
// paragraphs. Lengths are CSS pixels, times milliseconds.

export interface PagewrightPageChrome {
  pageWidthPx: number;
  pageHeightPx: number;
  margins: Readonly<Record<"top" | "right" | "bottom" | "left", number>>;
}

export interface PagewrightTextMetrics {
  /** Of an average character; lines are broken by it. */
  charWidthPx: number;
  lineHeightPx: number;
  paragraphSpacingPx: number;
}

export interface PagewrightConfig extends PagewrightPageChrome, PagewrightTextMetrics {}

/** A US Letter page with margins of one inch. */
export const createDefaultPagewrightConfig = (): PagewrightConfig => ({
  pageWidthPx: 816,
  pageHeightPx: 1056,
  margins: { top: 96, right: 96, bottom: 96, left: 96 },
  charWidthPx: 7.2,
  lineHeightPx: 18,
  paragraphSpacingPx: 8,
});

/** A field is left out where the document gives no value. */
export interface PagewrightParagraphFormat {
  spacingBeforePx?: number;
  spacingAfterPx?: number;
  /** Either this or the multiplier. */
  lineHeightPx?: number;
  lineHeightMultiplier?: number;
  indentLeftPx?: number;
  indentRightPx?: number;
  /** From the left indent; negative for a hanging one. */
  firstLineIndentPx?: number;
  /** The height of the tables before the paragraph. */
  blockBeforePx?: number;
  /** The height of its pictures, and of the tables behind the last paragraph. */
  blockAfterPx?: number;
}

/** A manuscript as the engine takes it. */
export interface PagewrightExtractedDocument {
  paragraphs: readonly string[];
  /** The paragraphs that begin a page, by their ascending indices. */
  pageBreakBefore: readonly number[];
  /** One for each paragraph. */
  paragraphFormats: readonly PagewrightParagraphFormat[];
}

export type PagewrightParagraphEdit = {
  text: string;
  paragraphFormat: PagewrightParagraphFormat;
} & (
  | { type: "replaceParagraph" | "insertParagraph"; paragraphIndex: number }
  | { type: "appendParagraph" }
);

/** The pages whose lines are wanted, counted from 0. */
interface PageWindow {
  firstPage: number;
  pageCount: number;
}

/** The whole manuscript, an edit of the one that the engine holds, or nothing new. */
export type PagewrightLayoutRequest =
  | (PageWindow & PagewrightExtractedDocument & { config: PagewrightConfig })
  | (PageWindow & { edit: PagewrightParagraphEdit })
  | PageWindow;

export interface PagewrightLayoutResponse {
  /** Of the whole manuscript. */
  pageCount: number;
  initialLayoutMs: number;
  editLayoutRenderMs: number;
  layoutReport: PagewrightLayoutReport | null;
  renderCommands: PagewrightRenderCommand[];
}

/** What the engine had to do again for a request. */
export interface PagewrightLayoutReport {
  firstChangedParagraph: number;
  recomputedParagraphs: number;
  repaginatedParagraphs: number;
  pagesBefore: number;
  pagesAfter: number;
}

/** A line of text as the engine would draw it. */
export interface PagewrightRenderCommand {
  pageNumber: number;
  paragraphIndex: number;
  lineIndex: number;
  xPx: number;
  yPx: number;
  text: string;
}
