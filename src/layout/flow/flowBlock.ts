import type { CssFloat, DisplayMode, ImagePosition } from "../../editor/schema/base/nodeAttrs";
import type { WrapType } from "../../model/drawing";
import type { ListLevel } from "../../model/numberingDefinitions";
import type { SectionProperties } from "../../model/section";

/** Points, of text that names no size in a file that has none for its whole text. */
export const DEFAULT_FONT_SIZE = 10;

/**
 * The blocks that the layout measures, places and paints. Lengths are CSS pixels, font sizes
 * points. `pmStart` and `pmEnd` are the editing document's positions before and after the node;
 * the paragraphs of headers, footers and notes have none.
 */
export type FlowBlock =
  ParagraphBlock | TableBlock | ImageBlock | PageBreakBlock | ColumnBreakBlock | SectionBreakBlock;

interface BlockBase {
  id: string;
  pmStart?: number;
  pmEnd?: number;
}

export interface ParagraphBlock extends BlockBase {
  kind: "paragraph";
  runs: FlowRun[];
  attrs?: FlowParagraphAttrs;
}

export interface TableBlock extends BlockBase {
  kind: "table";
  rows: FlowTableRow[];
  columnWidths?: number[];
  /** As stored: twips, or fiftieths of a percent with the type "pct". */
  width?: number;
  widthType?: string;
  justification?: "left" | "center" | "right";
  /** From the left edge of the column, for a table that is not justified otherwise. */
  indent?: number;
  floating?: FloatingTablePosition;
}

export interface ImageBlock extends BlockBase {
  kind: "image";
  src: string;
  width?: number;
  height?: number;
  alt?: string;
  transform?: string;
  /** CSS. */
  border?: string;
  anchor?: { isAnchored: true; offsetH?: number; offsetV?: number; behindDoc: boolean };
}

export interface PageBreakBlock extends BlockBase {
  kind: "pageBreak";
}

export interface ColumnBreakBlock extends BlockBase {
  kind: "columnBreak";
}

export interface SectionBreakBlock extends BlockBase {
  kind: "sectionBreak";
  /** Absent means "continuous". */
  type?: "nextPage" | "continuous" | "evenPage" | "oddPage";
  /** The page setup of the section that ends here; absent when it is that of the next one. */
  section?: SectionProperties;
}

export interface FloatingTablePosition {
  horzAnchor?: "margin" | "page" | "text";
  vertAnchor?: "margin" | "page" | "text";
  tblpX?: number;
  tblpY?: number;
  tblpXSpec?: string;
  tblpYSpec?: string;
  topFromText?: number;
  bottomFromText?: number;
  leftFromText?: number;
  rightFromText?: number;
}

export type FlowRun = TextFlowRun | TabFlowRun | ImageFlowRun | LineBreakFlowRun | FieldFlowRun;

interface RunBase {
  pmStart?: number;
  pmEnd?: number;
  /** Of the tracked change that made or deleted it. */
  changeRevisionId?: number;
  isDeletion?: boolean;
}

export interface FlowRunFormatting {
  bold?: boolean;
  italic?: boolean;
  strike?: boolean;
  superscript?: boolean;
  subscript?: boolean;
  /** `style` is a line style of the file format, `color` a CSS colour. */
  underline?: true | { style?: string; color?: string };
  color?: string;
  highlight?: string;
  /** Points. */
  fontSize?: number;
  /** The document's font name, not a CSS stack. */
  fontFamily?: string;
  /** Added after every character but the last. */
  letterSpacing?: number;
  /** Whether letters such as A and V move closer together. */
  isKerned?: boolean;
  caps?: "all" | "small";
  hyperlink?: { href: string; tooltip?: string };
  footnoteRefId?: number;
  commentIds?: number[];
  isInsertion?: boolean;
  isDeletion?: boolean;
  changeAuthor?: string;
  changeDate?: string;
  changeRevisionId?: number;
}

export interface TextFlowRun extends RunBase, FlowRunFormatting {
  kind: "text";
  text: string;
}

export interface TabFlowRun extends RunBase, FlowRunFormatting {
  kind: "tab";
  /** In place of the default tab width. */
  width?: number;
  /** Of a tab to a place of the column: how the text behind it stands there. */
  position?: Pick<FlowTabStop, "val" | "leader">;
}

export interface ImageFlowRun extends RunBase {
  kind: "image";
  src: string;
  /** Of the room that the picture takes as it is turned. */
  width: number;
  height: number;
  alt?: string;
  transform?: string;
  /** CSS. */
  border?: string;
  wrapType?: WrapType;
  displayMode?: DisplayMode;
  cssFloat?: CssFloat;
  distTop?: number;
  distBottom?: number;
  distLeft?: number;
  distRight?: number;
  position?: ImagePosition;
}

export interface LineBreakFlowRun extends RunBase {
  kind: "lineBreak";
}

export interface FieldFlowRun extends RunBase, FlowRunFormatting, FieldContent {
  kind: "field";
}

export interface FieldContent {
  fieldType: "PAGE" | "NUMPAGES" | "DATE" | "TIME" | "OTHER";
  /** Shown while there is no live value. */
  fallback: string;
}

export interface FlowParagraphAttrs {
  alignment?: "left" | "center" | "right" | "justify";
  spacing?: ParagraphSpacing;
  /** `firstLine` and `hanging` exclude each other. */
  indent?: { left?: number; right?: number; firstLine?: number; hanging?: number };
  styleId?: string;
  borders?: {
    top?: FlowBorder;
    bottom?: FlowBorder;
    left?: FlowBorder;
    right?: FlowBorder;
    between?: FlowBorder;
  };
  shading?: string;
  tabs?: FlowTabStop[];
  /** Twips between the stops of a paragraph without its own; absent where it is the usual one. */
  tabInterval?: number;
  pageBreakBefore?: boolean;
  keepNext?: boolean;
  keepLines?: boolean;
  /** False where a single line may stand alone at the foot or the head of a page. */
  widowControl?: boolean;
  contextualSpacing?: boolean;
  listMarker?: string;
  /** What stands between the marker and the text; a tab when absent. */
  markerSuffix?: ListLevel["suffix"];
  /** What the list says of its markers; all else is as in the paragraph. */
  markerFormatting?: ListLevel["rPr"];
  /** What `listMarker` is counted from. */
  listItem?: FlowListItem;
  /** Of the tracked change that has made or deleted the paragraph's end. */
  endRevisionId?: number;
  defaultFontSize?: number;
  defaultFontFamily?: string;
  defaultBold?: true;
  defaultItalic?: true;
}

export interface FlowListItem {
  numId: number;
  level: number;
  /** What the author has chosen; absent when only the list's definition knows. */
  isBullet?: boolean;
  /** The marker that came with the paragraph from the file. */
  storedMarker?: string;
}

export interface ParagraphSpacing {
  before?: number;
  after?: number;
  /** `before` comes to the space that the paragraph above has after it; else the larger one holds. */
  isAdded?: true;
  /** Pixels, or a multiple of single spacing, as `lineUnit` says. */
  line?: number;
  lineUnit?: "px" | "multiplier";
  lineRule?: "auto" | "exact" | "atLeast";
}

/** `style` is a border style of the file format. */
export interface FlowBorder {
  style: string;
  width: number;
  color: string;
  /** Between the line and the text. */
  space?: number;
}

export interface FlowTabStop {
  val: "start" | "end" | "center" | "decimal" | "bar" | "clear";
  /** Twips. */
  pos: number;
  leader?: "none" | "dot" | "hyphen" | "underscore" | "heavy" | "middleDot";
}

export interface FlowTableRow {
  cells: FlowTableCell[];
  /** So many columns are left free before the first cell. */
  columnsBefore?: number;
  height?: number;
  heightRule?: "auto" | "atLeast" | "exact";
  /** Stands on one page as a whole. */
  cantSplit?: boolean;
  /** Stands again on every page on which the table goes on, if all rows above it do. */
  isRepeated?: boolean;
  /** Of the tracked change that made the row or deleted it. */
  revisionId?: number;
}

export interface FlowTableCell {
  blocks: (ParagraphBlock | TableBlock)[];
  colSpan?: number;
  rowSpan?: number;
  width?: number;
  verticalAlign?: "top" | "center" | "bottom";
  background?: string;
  borders?: Record<"top" | "bottom" | "left" | "right", CellBorder>;
  padding?: { top: number; right: number; bottom: number; left: number };
}

/** `style` is a CSS border style; width 0 with style "none" draws nothing. */
export interface CellBorder {
  style?: string;
  width?: number;
  /** The pixels that the line takes of its row. It is drawn in whole ones. */
  room?: number;
  color?: string;
}
