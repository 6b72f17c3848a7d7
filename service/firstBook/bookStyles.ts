/*
 * Holds the style table and the page measures that makeFirstBook hands on with the story. Styles
 * build on Normal, so a centred one has to set its first-line indent back to 0 or it would inherit
 * 360 and sit off centre. The page counts 1440 to the inch: 8640 by 12960 is six by nine, and side
 * margins of 1150 leave 6340 for the text.
 */
import type { ParagraphFormatting, TextFormatting } from "../../src/model/formatting";
import type { SectionProperties } from "../../src/model/section";
import type { Style, StyleDefinitions } from "../../src/model/styleDefinitions";

/** How the first book is set: like a printed one, in a type that the page brings along. */
export const BOOK_STYLES: StyleDefinitions = {
  styles: [
    {
      ...paragraph(
        "Normal",
        "Normal",
        {
          alignment: "both",
          indentFirstLine: 360,
          spaceAfter: 0,
          lineSpacing: 288,
          lineSpacingRule: "auto",
        },
        { fontFamily: { ascii: "Garamond", hAnsi: "Garamond", cs: "Garamond" }, fontSize: 24 },
      ),
      default: true,
    },
    paragraph("FirstParagraph", "First Paragraph", { alignment: "both", indentFirstLine: 0 }),
    paragraph(
      "Title",
      "Title",
      { alignment: "center", indentFirstLine: 0, spaceBefore: 1800, spaceAfter: 1200 },
      { fontSize: 64, spacing: 20 },
    ),
    paragraph(
      "Heading1",
      "heading 1",
      {
        alignment: "center",
        indentFirstLine: 0,
        spaceBefore: 840,
        spaceAfter: 420,
        keepNext: true,
        outlineLevel: 0,
      },
      { fontSize: 32, italic: true },
    ),
    paragraph("SceneBreak", "Scene Break", {
      alignment: "center",
      indentFirstLine: 0,
      spaceBefore: 240,
      spaceAfter: 240,
      keepNext: true,
    }),
    paragraph("Picture", "Picture", {
      alignment: "center",
      indentFirstLine: 0,
      spaceBefore: 240,
      spaceAfter: 240,
    }),
    paragraph(
      "FootnoteText",
      "footnote text",
      { alignment: "both", indentFirstLine: 0, lineSpacing: 252, lineSpacingRule: "auto" },
      { fontSize: 19 },
    ),
    paragraph("Footer", "footer", { alignment: "center", indentFirstLine: 0 }, { fontSize: 20 }),
  ],
};

/**
 * Has to stay a function declaration: BOOK_STYLES calls it while the module loads, before this
 * line is reached, and a const would not be ready.
 */
function paragraph(
  styleId: string,
  name: string,
  pPr: ParagraphFormatting,
  rPr?: TextFormatting,
): Style {
  // Normal is the root of the others; based on itself it would make a loop.
  const isPlain = styleId === "Normal";
  // Spreading false or undefined adds nothing, so absent parts leave no key behind.
  return {
    styleId,
    type: "paragraph",
    name,
    ...(!isPlain && { basedOn: "Normal", next: "Normal" }),
    qFormat: true,
    pPr,
    ...(rPr && { rPr }),
  };
}

/** Six by nine inches, as novels are printed. */
export const BOOK_PAGE: SectionProperties = {
  pageWidth: 8640,
  pageHeight: 12960,
  marginTop: 1220,
  marginBottom: 1220,
  marginLeft: 1150,
  marginRight: 1150,
  headerDistance: 620,
  footerDistance: 620,
  gutter: 0,
};
