import type { BorderSpec, ColorValue } from "./formatting";

export type SectionStart = "continuous" | "nextPage" | "oddPage" | "evenPage" | "nextColumn";

export type SectionColumn = Readonly<{ width?: number; space?: number }>;

export type HeaderFooterKind = "default" | "first" | "even";

export type HeaderFooterReference = Readonly<{
  type: HeaderFooterKind;
  /** The key of the header or footer in the package's maps. */
  rId: string;
}>;

export type NoteNumberFormat =
  | "decimal"
  | "upperRoman"
  | "lowerRoman"
  | "upperLetter"
  | "lowerLetter"
  | "ordinal"
  | "cardinalText"
  | "ordinalText"
  | "bullet"
  | "chicago"
  | "none";

export type NumberRestart = "continuous" | "eachSect" | "eachPage";

export type FootnoteProperties = Readonly<{
  position?: "pageBottom" | "beneathText" | "sectEnd" | "docEnd";
  numFmt?: NoteNumberFormat;
  numStart?: number;
  numRestart?: NumberRestart;
}>;

export type EndnoteProperties = Readonly<{
  position?: "sectEnd" | "docEnd";
  numFmt?: NoteNumberFormat;
  numStart?: number;
  numRestart?: NumberRestart;
}>;

export type LineNumbering = Readonly<{
  start?: number;
  countBy?: number;
  distance?: number;
  restart?: "continuous" | "newPage" | "newSection";
}>;

export type PageBorders = Readonly<{
  top?: BorderSpec;
  bottom?: BorderSpec;
  left?: BorderSpec;
  right?: BorderSpec;
  display?: "allPages" | "firstPage" | "notFirstPage";
  offsetFrom?: "page" | "text";
  zOrder?: "front" | "back";
}>;

export type PageBackground = Readonly<{
  color?: ColorValue;
  themeColor?: string;
  themeTint?: string;
  themeShade?: string;
}>;

export type DocumentGrid = Readonly<{
  type?: "default" | "lines" | "linesAndChars" | "snapToChars";
  linePitch?: number;
  charSpace?: number;
}>;

/** How the pages of a section are numbered, where that is not simply going on. */
export type PageNumbers = Readonly<{ start?: number; format?: string }>;

/** The page set-up of a section; lengths in twips. */
export type SectionProperties = Readonly<{
  pageWidth?: number;
  pageHeight?: number;
  orientation?: "portrait" | "landscape";
  /** May be negative, as may `marginBottom`. */
  marginTop?: number;
  marginBottom?: number;
  marginLeft?: number;
  marginRight?: number;
  headerDistance?: number;
  footerDistance?: number;
  gutter?: number;
  columnCount?: number;
  columnSpace?: number;
  equalWidth?: boolean;
  separator?: true;
  columns?: readonly SectionColumn[];
  sectionStart?: SectionStart;
  verticalAlign?: "top" | "center" | "both" | "bottom";
  bidi?: boolean;
  headerReferences?: readonly HeaderFooterReference[];
  footerReferences?: readonly HeaderFooterReference[];
  /** The first page has its own header and footer. */
  titlePg?: boolean;
  evenAndOddHeaders?: boolean;
  lineNumbers?: LineNumbering;
  pageBorders?: PageBorders;
  background?: PageBackground;
  footnotePr?: FootnoteProperties;
  endnotePr?: EndnoteProperties;
  docGrid?: DocumentGrid;
  paperSrcFirst?: number;
  paperSrcOther?: number;
  /** Read from one of the `unreadChildren`, as which it is written back. */
  pageNumbers?: PageNumbers;
  /** The elements that no other field holds, as XML texts in the order of the file. */
  unreadChildren?: readonly string[];
}>;
