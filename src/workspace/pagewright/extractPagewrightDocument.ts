/*
 * Flattens a ProseMirror document into parallel lists of texts and formats, plus the indices of
 * the paragraphs that begin a page. One walk in document order collects tables and breaks until
 * the next paragraph takes them over. Measured heights are used up in that same order, and
 * estimates stand in where the lists end. Texts and formats come through readParagraph, whose
 * results are remembered, so readParagraphsAhead can do that work in advance.
 */
import type { Node } from "prosemirror-model";
import { paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { pauseIfDue } from "../../model/pauseIfDue";
import { remember } from "../../model/remember";
import {
  estimateEmbeddedBlockHeightWithRenderedImagesPx,
  estimateTableBlockHeightPx,
} from "./blockHeights";
import type { PagewrightExtractedDocument, PagewrightParagraphFormat } from "./pagewrightRecords";
import { extractParagraphFormat } from "./paragraphFormat";
import type { RenderedBlockHeights } from "./renderedBlockHeights";

const NOTHING_RENDERED: RenderedBlockHeights = { tableHeightsPx: [], imageHeightsPx: [] };

/** The text as Pagewright takes it: paragraphs, with all between them as heights and page breaks. */
export function extractPagewrightDocumentFromDoc(
  doc: Node,
  { tableHeightsPx, imageHeightsPx }: RenderedBlockHeights = NOTHING_RENDERED,
): PagewrightExtractedDocument {
  const paragraphs: string[] = [];
  const pageBreakBefore: number[] = [];
  const paragraphFormats: PagewrightParagraphFormat[] = [];
  // What the next paragraph is told of that which stands before it.
  let beginsPage = false;
  let tablesPx = 0;
  let tableIndex = 0;
  let imageIndex = 0;

  const visit = (node: Node) => {
    switch (node.type.name) {
      case "pageBreak":
        beginsPage = true;
        break;
      case "table":
        // The index moves on for estimated tables too, which keeps later tables matched with their
        // own heights. A table is not entered, so its paragraphs and pictures are not counted.
        tablesPx += tableHeightsPx[tableIndex++] ?? estimateTableBlockHeightPx(node);
        break;
      case "paragraph":
        addParagraph(node);
        break;
      default:
        // Other containers, such as text boxes, are walked through as if their blocks stood in the
        // document itself.
        node.forEach(visit);
    }
  };

  const addParagraph = (paragraph: Node) => {
    const { pageBreakBefore: hasBreakBefore, sectionBreakType } = paragraphAttrs(paragraph);
    const images = estimateEmbeddedBlockHeightWithRenderedImagesPx(
      paragraph,
      imageHeightsPx,
      imageIndex,
    );
    imageIndex += images.consumedImages;
    // The length is the index this paragraph is about to get, so this must come before the push.
    // One entry at most per paragraph keeps the indices ascending and unique.
    if (beginsPage || hasBreakBefore) pageBreakBefore.push(paragraphs.length);
    const { text, format } = readParagraph(paragraph);
    paragraphs.push(text);
    paragraphFormats.push(
      addHeight(addHeight(format, "blockBeforePx", tablesPx), "blockAfterPx", images.heightPx),
    );
    // A section break is held by the paragraph that ends the section, so it takes effect on the
    // next one. The assignment also clears a break that has just been used.
    beginsPage = sectionBreakType !== null && sectionBreakType !== "continuous";
    tablesPx = 0;
  };

  doc.forEach(visit);
  // Tables still waiting have no next paragraph, so their height is added to any picture height of
  // the last one. With no paragraph at all, the whole text becomes a single one, with the tables
  // before it.
  const last = paragraphFormats.pop();
  if (last) {
    paragraphFormats.push(addHeight(last, "blockAfterPx", tablesPx));
  } else {
    paragraphs.push(doc.textContent);
    paragraphFormats.push(addHeight({}, "blockBeforePx", tablesPx));
  }
  return { paragraphs, pageBreakBefore, paragraphFormats };
}

/**
 * Makes a copy rather than changing the format, because remembered formats are shared between
 * extractions. A height of 0 leaves the field out.
 */
const addHeight = (
  format: PagewrightParagraphFormat,
  field: "blockBeforePx" | "blockAfterPx",
  heightPx: number,
): PagewrightParagraphFormat =>
  heightPx > 0 ? { ...format, [field]: (format[field] ?? 0) + heightPx } : format;

interface ReadParagraph {
  text: string;
  format: PagewrightParagraphFormat;
}

/** Reads a book for the first time, in steps between which the author can write. */
export async function readParagraphsAhead({ children }: Node): Promise<void> {
  // Only top-level paragraphs are read ahead; those in text boxes are read when the document is
  // extracted.
  for (const node of children) {
    if (node.type.name === "paragraph") readParagraph(node);
    const pause = pauseIfDue();
    if (pause) await pause;
  }
}

/**
 * ProseMirror nodes do not change once they are made, so a result remembered for a node stays
 * right.
 */
const readParagraph = remember(
  (paragraph: Node): ReadParagraph => ({
    text: paragraph.textContent,
    format: extractParagraphFormat(paragraph),
  }),
);
