/*
 * Condenses a document into one plain record that an agent can read before it edits.
 * `describeDocument` filters the body down to the paragraphs outside tables, and the outline, the
 * paragraph count and the image and link flags rest on that list. Word and character counts come
 * from `getBodyText` instead, so they include text in tables. Styles, paragraphs and sections each
 * pass through a helper of their own, and the document is only read.
 */
import { countWords } from "../../model/countWords";
import { definedFields } from "../../model/definedFields";
import type { Document, Section } from "../../model/document";
import type { Paragraph } from "../../model/paragraph";
import type { Style, StyleDefinitions } from "../../model/styleDefinitions";
import { getBodyText } from "./bodyText";
import { detectVariables } from "./detectVariables";
import { getParagraphText } from "./editParagraphText";

export type StyleInfo = Readonly<{
  id: string;
  name: string;
  type: "paragraph" | "character" | "table";
  builtIn?: boolean;
}>;

export type OutlineEntry = Readonly<{
  /** Counts the paragraphs outside tables. */
  index: number;
  preview: string;
  /** The style's id. */
  style?: string;
  isHeading: boolean;
  headingLevel?: number;
  isListItem: boolean;
  /**
   * True for whitespace alone, and also for a paragraph that holds just a picture, because only
   * text is looked at.
   */
  isEmpty: boolean;
}>;

export type SectionInfo = Readonly<{
  index: number;
  /** Tables count too. */
  paragraphCount: number;
  /** Twips. */
  pageSize?: Readonly<{ width: number; height: number }>;
  isLandscape: boolean;
  hasHeader: boolean;
  hasFooter: boolean;
}>;

/** What an automated agent needs to know of a document before it works on it. */
export type AgentContext = Readonly<{
  paragraphCount: number;
  wordCount: number;
  /**
   * UTF-16 units, with the separators that join the blocks: two paragraphs "ab" and "cd" make 5.
   */
  characterCount: number;
  variables: readonly string[];
  variableCount: number;
  availableStyles: readonly StyleInfo[];
  outline: readonly OutlineEntry[];
  /** As the document was read: edits do not change them. */
  sections: readonly SectionInfo[];
  hasTables: boolean;
  hasImages: boolean;
  hasHyperlinks: boolean;
}>;

/** `outlineMaxChars` is how much of each paragraph the outline shows. */
export function describeDocument(document: Document, outlineMaxChars: number): AgentContext {
  const { document: body, styles } = document.package;
  // The filter keeps document order, so a place in this list equals the `paragraphIndex` that
  // commands take.
  const paragraphs = body.content.filter((block) => block.type === "paragraph");
  const text = getBodyText(body);
  const variables = detectVariables(document);
  return {
    paragraphCount: paragraphs.length,
    wordCount: countWords(text),
    characterCount: text.length,
    variables,
    variableCount: variables.length,
    availableStyles: describeStyles(styles),
    outline: paragraphs.map((paragraph, index) =>
      describeParagraph(paragraph, index, outlineMaxChars),
    ),
    sections: (body.sections ?? []).map(describeSection),
    hasTables: paragraphs.length < body.content.length,
    hasImages: paragraphs.some(hasImage),
    hasHyperlinks: paragraphs.some(({ content }) =>
      content.some(({ type }) => type === "hyperlink"),
    ),
  };
}

export const describeStyles = (definitions: StyleDefinitions | undefined): StyleInfo[] =>
  (definitions?.styles ?? []).map((style) =>
    definedFields<StyleInfo>({
      id: style.styleId,
      name: style.name || style.styleId,
      type: kindOf(style),
      builtIn: style.default,
    }),
  );

/**
 * Whatever is neither a character nor a table style is reported as a paragraph style.
 */
const kindOf = ({ type }: Style) => (type === "character" || type === "table" ? type : "paragraph");

function describeParagraph(paragraph: Paragraph, index: number, maxChars: number): OutlineEntry {
  const text = getParagraphText(paragraph);
  const style = paragraph.formatting?.styleId;
  // Takes one digit behind "heading", with or without spaces between: "Heading2" gives 2. A style
  // id such as "HeadingBase" counts as a heading but has no level.
  const level = /heading\s*(\d)/i.exec(style ?? "")?.[1];
  return definedFields<OutlineEntry>({
    index,
    preview: text.slice(0, maxChars),
    style,
    isHeading: /heading/i.test(style ?? ""),
    headingLevel: level ? Number(level) : undefined,
    isListItem: paragraph.listRendering !== undefined,
    isEmpty: text.trim() === "",
  });
}

function describeSection({ properties, content }: Section, index: number): SectionInfo {
  // A missing or zero width or height makes the whole page size undefined. Landscape follows the
  // orientation mark, not a comparison of the two.
  const { pageWidth: width, pageHeight: height, orientation } = properties;
  return definedFields<SectionInfo>({
    index,
    paragraphCount: content.length,
    pageSize: width && height ? { width, height } : undefined,
    isLandscape: orientation === "landscape",
    hasHeader: (properties.headerReferences ?? []).length > 0,
    hasFooter: (properties.footerReferences ?? []).length > 0,
  });
}

/**
 * Looks at the paragraph's own runs, so a drawing inside a link does not count.
 */
const hasImage = ({ content }: Paragraph) =>
  content.some(
    (item) => item.type === "run" && item.content.some(({ type }) => type === "drawing"),
  );
