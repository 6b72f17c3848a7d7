import type { DocumentBody } from "../../../src/model/document";
import type { ParagraphFormatting } from "../../../src/model/formatting";
import { mergeParagraphFormatting } from "../../../src/model/mergeFormatting";
import type { Paragraph } from "../../../src/model/paragraph";
import type { StyleDefinitions } from "../../../src/model/styleDefinitions";

// In font sizes: how wide a letter of a book's typeface is on average, and how high a line.
const LETTER_WIDTH = 0.43;
const LINE_HEIGHT = 1.17;
const TWIPS_PER_HALF_POINT = 10;

/**
 * Tells on which page each paragraph stands, from the size of page and type. Where the lines really
 * break is known to the editor alone; over a whole novel the difference is a few pages.
 */
export class PageRuler {
  readonly #styles: StyleDefinitions | undefined;
  readonly #layouts = new Map<string | undefined, Layout>();
  readonly #pageHeight: number;
  readonly #lineWidth: number;
  /** In twips from the top of the first page. */
  #bottom = 0;

  constructor({ finalSectionProperties: page = {} }: DocumentBody, styles?: StyleDefinitions) {
    const { pageWidth = 12240, pageHeight = 15840 } = page;
    const { marginLeft = 1440, marginRight = 1440, marginTop = 1440, marginBottom = 1440 } = page;
    this.#styles = styles;
    this.#lineWidth = Math.max(1440, pageWidth - marginLeft - marginRight);
    this.#pageHeight = Math.max(1440, pageHeight - Math.abs(marginTop) - Math.abs(marginBottom));
  }

  get pageCount(): number {
    return Math.max(1, Math.ceil(this.#bottom / this.#pageHeight));
  }

  /** Paragraphs are placed in their order. The places are in pages. */
  place(paragraph: Paragraph, text: string): { top: number; bottom: number } {
    const { formatting } = paragraph;
    const layout = this.#layoutOf(formatting);
    if (layout.startsPage || formatting?.pageBreakBefore || text.includes("\f")) {
      this.#bottom = Math.ceil(this.#bottom / this.#pageHeight) * this.#pageHeight;
    }
    const top = this.#bottom;
    const lines = Math.max(1, Math.ceil(text.length / layout.lettersInLine));
    this.#bottom += lines * layout.lineHeight + layout.space;
    // One twip less, so that a paragraph that fills its page doesn't reach the next one.
    return { top: top / this.#pageHeight, bottom: (this.#bottom - 1) / this.#pageHeight };
  }

  #layoutOf(formatting: ParagraphFormatting | undefined): Layout {
    const styleId = formatting?.styleId;
    const known = this.#layouts.get(styleId);
    if (known) return known;
    const { docDefaults, styles = [] } = this.#styles ?? {};
    const style =
      styles.find((one) => one.styleId === styleId) ??
      styles.find((one) => one.default && one.type === "paragraph");
    const paragraph = mergeParagraphFormatting(docDefaults?.pPr, style?.pPr) ?? {};
    const fontSize =
      (style?.rPr?.fontSize ?? docDefaults?.rPr?.fontSize ?? 20) * TWIPS_PER_HALF_POINT;
    const {
      lineSpacing = 240,
      lineSpacingRule = "auto",
      spaceBefore = 0,
      spaceAfter = 0,
    } = paragraph;
    const layout: Layout = {
      lettersInLine: this.#lineWidth / (fontSize * LETTER_WIDTH),
      lineHeight:
        lineSpacingRule === "exact" ? lineSpacing : (fontSize * LINE_HEIGHT * lineSpacing) / 240,
      space: spaceBefore + spaceAfter,
      startsPage: paragraph.pageBreakBefore === true,
    };
    this.#layouts.set(styleId, layout);
    return layout;
  }
}

interface Layout {
  lettersInLine: number;
  lineHeight: number;
  space: number;
  startsPage: boolean;
}
