/**
 * The formatting records of the document model. They keep the file's own values in the file's own
 * units: lengths in twips, font sizes and positions in half-points, border widths in eighths of a
 * point. A field that the file does not give is absent.
 */

/** Lets a reader fill a record field by field; once handed out, a record never changes. */
export type Mutable<T> = { -readonly [K in keyof T]: T[K] };

/** One stored colour. `auto` excludes `rgb`; either may stand beside a theme colour. */
export type ColorValue = Readonly<{
  /** Hex digits without "#", case as written. */
  rgb?: string;
  auto?: true;
  themeColor?: string;
  /** One hex byte, as written. */
  themeTint?: string;
  themeShade?: string;
}>;

export type ShadingProperties = Readonly<{
  color?: ColorValue;
  fill?: ColorValue;
  pattern?: string;
}>;

export type BorderSpec = Readonly<{
  /** The line style as written; "nil" and "none" mean no line. */
  style: string;
  color?: ColorValue;
  /** Eighths of a point. */
  size?: number;
  /** Points between line and text. */
  space?: number;
  shadow?: boolean;
  frame?: boolean;
}>;

export type TabStop = Readonly<{
  /** Twips; may be negative. */
  position: number;
  alignment: string;
  leader?: string;
}>;

export type FrameAnchor = "text" | "margin" | "page";

export type FrameProperties = Readonly<{
  width?: number;
  height?: number;
  hAnchor?: FrameAnchor;
  vAnchor?: FrameAnchor;
  x?: number;
  y?: number;
  xAlign?: string;
  yAlign?: string;
  wrap?: string;
}>;

export type UnderlineFormatting = Readonly<{ style: string; color?: ColorValue }>;

export type FontFamily = Readonly<{
  ascii?: string;
  hAnsi?: string;
  eastAsia?: string;
  cs?: string;
  asciiTheme?: string;
  hAnsiTheme?: string;
  eastAsiaTheme?: string;
  csTheme?: string;
}>;

/** The character formatting of a run, a paragraph mark, a style or the document defaults. */
export type TextFormatting = Readonly<{
  bold?: boolean;
  boldCs?: boolean;
  italic?: boolean;
  italicCs?: boolean;
  underline?: UnderlineFormatting;
  strike?: boolean;
  doubleStrike?: boolean;
  vertAlign?: "superscript" | "subscript" | "baseline";
  smallCaps?: boolean;
  allCaps?: boolean;
  hidden?: boolean;
  color?: ColorValue;
  highlight?: string;
  shading?: ShadingProperties;
  /** Half-points. */
  fontSize?: number;
  fontSizeCs?: number;
  fontFamily?: FontFamily;
  /** Twips; negative condenses. */
  spacing?: number;
  /** Half-points; positive raises. */
  position?: number;
  /** Percent. */
  scale?: number;
  /** The smallest font size that is kerned, in half-points. */
  kerning?: number;
  effect?: string;
  emphasisMark?: string;
  emboss?: boolean;
  imprint?: boolean;
  outline?: boolean;
  shadow?: boolean;
  rtl?: boolean;
  cs?: boolean;
  styleId?: string;
}>;

export type ParagraphBorders = Readonly<{
  top?: BorderSpec;
  bottom?: BorderSpec;
  left?: BorderSpec;
  right?: BorderSpec;
  between?: BorderSpec;
  bar?: BorderSpec;
}>;

/** `numId` 0 switches the numbering of the style off. */
export type NumberingReference = Readonly<{ numId?: number; ilvl?: number }>;

/** The formatting of a paragraph, a paragraph style or the document defaults. */
export type ParagraphFormatting = Readonly<{
  alignment?: string;
  bidi?: boolean;
  spaceBefore?: number;
  spaceAfter?: number;
  /** 240ths of a line; twips with the rules "exact" and "atLeast". */
  lineSpacing?: number;
  lineSpacingRule?: string;
  beforeAutospacing?: boolean;
  afterAutospacing?: boolean;
  indentLeft?: number;
  indentRight?: number;
  /** Negative for a hanging indent. */
  indentFirstLine?: number;
  hangingIndent?: boolean;
  borders?: ParagraphBorders;
  shading?: ShadingProperties;
  tabs?: readonly TabStop[];
  keepNext?: boolean;
  keepLines?: boolean;
  widowControl?: boolean;
  pageBreakBefore?: boolean;
  contextualSpacing?: boolean;
  numPr?: NumberingReference;
  outlineLevel?: number;
  styleId?: string;
  frame?: FrameProperties;
  suppressLineNumbers?: boolean;
  suppressAutoHyphens?: boolean;
  /** The formatting of the paragraph mark. */
  runProperties?: TextFormatting;
}>;

export type TrackedChangeInfo = Readonly<{
  id: number;
  author: string;
  /** As written in the file, not parsed. */
  date?: string;
  rsid?: string;
}>;

/** One tracked change of formatting. `currentFormatting` is the very record that its owner holds. */
export type PropertyChange<Type extends string, Formatting> = Readonly<{
  type: Type;
  info: TrackedChangeInfo;
  previousFormatting?: Formatting;
  currentFormatting?: Formatting;
}>;

export type RunPropertyChange = PropertyChange<"runPropertyChange", TextFormatting>;
export type ParagraphPropertyChange = PropertyChange<
  "paragraphPropertyChange",
  ParagraphFormatting
>;
