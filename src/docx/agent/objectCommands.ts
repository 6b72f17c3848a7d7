/*
 * Puts tables, pictures and links into a document and takes links out again. Tables are blocks and
 * are spliced into the body, while pictures and links become items of one paragraph, placed by
 * text offset through the helpers for paragraph text. Removing links uses only the start paragraph
 * of the range: its offsets are ignored, and each link directly in that paragraph gives way to its
 * children.
 */
import { definedFields } from "../../model/definedFields";
import type { Document } from "../../model/document";
import type { Image } from "../../model/drawing";
import { type Hyperlink, isRun, type Paragraph, type Run } from "../../model/paragraph";
import type { Table, TableCell, TableRow } from "../../model/table";
import { pixelsToEmu } from "../../model/units";
import type { DocumentCommand } from "./documentCommand";
import { cloneDocument, editParagraph, getBlockIndexForParagraph } from "./editBody";
import {
  createTextRun,
  getRunText,
  insertAtOffset,
  insertTextAtOffset,
  putInPlaceOfText,
} from "./editParagraphText";

export function executeInsertTable(
  document: Document,
  { position, ...command }: DocumentCommand<"insertTable">,
): Document {
  const body = document.package.document;
  const blockIndex = getBlockIndexForParagraph(body, position.paragraphIndex);
  // A negative index means there is no such paragraph; the table then goes to the end of the body
  // instead of raising an error. The offset in `position` plays no part.
  const place = blockIndex < 0 ? body.content.length : blockIndex + 1;
  return cloneDocument(document, body.content.toSpliced(place, 0, createTable(command)));
}

function createTable({
  rows,
  columns,
  data = [],
  hasHeader = false,
}: Omit<DocumentCommand<"insertTable">, "position">): Table {
  // A cell without text still gets a paragraph, since a table cell in WordprocessingML must
  // contain one. It has no run then.
  const createCell = (text: string | undefined): TableCell => {
    const paragraph: Paragraph = { type: "paragraph", content: text ? [createTextRun(text)] : [] };
    return { type: "tableCell", content: [paragraph] };
  };
  const createRow = (index: number): TableRow =>
    definedFields<TableRow>({
      type: "tableRow",
      formatting: hasHeader && index === 0 ? { header: true } : undefined,
      cells: Array.from({ length: columns }, (_, column) => createCell(data[index]?.[column])),
    });
  return { type: "table", rows: Array.from({ length: rows }, (_, index) => createRow(index)) };
}

/**
 * Stands in for a side that is absent or 0, each on its own: a width of 300 without a height gives
 * 300 by 100 pixels.
 */
const DEFAULT_IMAGE_PX = 100;

export function executeInsertImage(
  document: Document,
  { position, src, width, height, alt }: DocumentCommand<"insertImage">,
): Document {
  const image = definedFields<Image>({
    type: "image",
    // Saving gives the picture its place in the package and its real id.
    rId: `rId_img_${Date.now()}`,
    src,
    alt,
    size: {
      width: pixelsToEmu(width || DEFAULT_IMAGE_PX),
      height: pixelsToEmu(height || DEFAULT_IMAGE_PX),
    },
    wrap: { type: "inline" },
  });
  const run: Run = { type: "run", content: [{ type: "drawing", image }] };
  return editParagraph(document, position.paragraphIndex, (paragraph) => {
    // Inserting empty text first splits the run at the offset, so the picture can go between the
    // halves: "Hello" at 3 becomes "Hel", an empty run and "lo", and the picture lands right
    // behind "Hel".
    const content = insertTextAtOffset(paragraph, position.offset, "");
    return { content: insertAtOffset({ content }, position.offset, run) };
  });
}

export function executeInsertHyperlink(
  document: Document,
  { range: { start, end }, url, displayText, tooltip }: DocumentCommand<"insertHyperlink">,
): Document {
  if (start.paragraphIndex !== end.paragraphIndex) {
    throw new Error("Hyperlinks cannot span multiple paragraphs");
  }
  return editParagraph(document, start.paragraphIndex, (paragraph) => {
    // Offsets refer to the joined text of the direct runs, so the label must be cut from the same
    // text. In "Hello world", 0 to 5 gives "Hello", which the link then replaces.
    const text = paragraph.content.filter(isRun).map(getRunText).join("");
    const link = definedFields<Hyperlink>({
      type: "hyperlink",
      href: url,
      tooltip,
      children: [createTextRun(displayText || text.slice(start.offset, end.offset))],
    });
    return { content: putInPlaceOfText(paragraph, start.offset, end.offset, link) };
  });
}

/** Bookmarks in the links stay: other places may refer to them. */
export const executeRemoveHyperlink = (
  document: Document,
  { range }: DocumentCommand<"removeHyperlink">,
): Document =>
  editParagraph(document, range.start.paragraphIndex, ({ content }) => ({
    content: content.flatMap((item) => (item.type === "hyperlink" ? item.children : item)),
  }));
