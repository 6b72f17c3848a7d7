/*
 * Defines the styles that a new book starts with. The helpers build on each other: `paragraph`
 * makes the base, `offered` and `contents` add how a style is listed, and `title` and `heading`
 * add what follows and the font. They are function declarations, so the constant above them can
 * already call them while the module loads.
 */
import type { ParagraphFormatting } from "../model/formatting";
import type { Style, StyleDefinitions } from "../model/styleDefinitions";

/** What a novel needs from its first chapter on. */
export const NEW_BOOK_STYLES: StyleDefinitions = {
  docDefaults: {
    rPr: { fontFamily: { ascii: "Calibri", hAnsi: "Calibri" }, fontSize: 22 },
    pPr: { spaceAfter: 200, lineSpacing: 276, lineSpacingRule: "auto" },
  },
  styles: [
    { type: "paragraph", styleId: "Normal", name: "Normal", default: true, qFormat: true },
    offered("BodyText", "Body Text", { spaceAfter: 0, indentFirstLine: 360 }),
    title("Title", "Title", 56, { alignment: "center", spaceBefore: 2400 }),
    title("Subtitle", "Subtitle", 28, { alignment: "center", spaceAfter: 480 }),
    heading(1, 32, { alignment: "center", spaceBefore: 960, spaceAfter: 480 }),
    heading(2, 26, { spaceBefore: 360, spaceAfter: 180 }),
    heading(3, 22, { spaceBefore: 240, spaceAfter: 120 }),
    contents("TOCHeading", "TOC Heading", { spaceBefore: 480, spaceAfter: 240 }),
    ...[1, 2, 3].map((level) => contents(`TOC${level}`, `toc ${level}`, { spaceAfter: 100 })),
  ],
};

/**
 * Based on "Normal", so whatever `pPr` leaves out comes from there and from the document defaults.
 */
function paragraph(styleId: string, name: string, pPr: ParagraphFormatting): Style {
  return { type: "paragraph", styleId, name, basedOn: "Normal", pPr };
}

/**
 * `qFormat` is the mark that puts a style among Word's quick styles.
 */
function offered(styleId: string, name: string, pPr: ParagraphFormatting): Style {
  return { ...paragraph(styleId, name, pPr), qFormat: true };
}

/** Behind it the text goes on as body text. */
function title(styleId: string, name: string, fontSize: number, pPr: ParagraphFormatting): Style {
  // `keepNext` comes last and so holds whatever `pPr` says: a title is not left alone at the foot
  // of a page.
  const style = offered(styleId, name, { ...pPr, keepNext: true });
  return { ...style, next: "BodyText", rPr: { fontSize } };
}

function heading(level: number, fontSize: number, pPr: ParagraphFormatting): Style {
  // Outline levels count from 0, so heading 1 gets 0 and heading 3 gets 2.
  const outline = { ...pPr, outlineLevel: level - 1 };
  const style = title(`Heading${level}`, `heading ${level}`, fontSize, outline);
  // This replaces the whole `rPr` from `title`, which is why the font size is given again.
  return { ...style, rPr: { fontSize, bold: true } };
}

/** The command that makes the contents gives these, and nobody else needs them. */
function contents(styleId: string, name: string, pPr: ParagraphFormatting): Style {
  // Word hides such a style from its lists until the document first uses it.
  return { ...paragraph(styleId, name, pPr), semiHidden: true, unhideWhenUsed: true };
}
