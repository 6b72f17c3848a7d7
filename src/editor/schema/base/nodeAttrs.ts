import type { Node } from "prosemirror-model";
import type { Definitions } from "../../../model/definitions";
import type { WrapType } from "../../../model/drawing";
import type { EmbeddedObject } from "../../../model/embeddedObject";
import type { BorderSpec, ParagraphFormatting, TextFormatting } from "../../../model/formatting";
import type { MarkChange, SdtType } from "../../../model/paragraph";
import type { PackedPicture } from "../../../model/read/packedPictures";
import type { SectionProperties } from "../../../model/section";
import type {
  FloatingTableProperties,
  TableCellFormatting,
  TableFormatting,
  TableLook,
  TableRowFormatting,
} from "../../../model/table";
import type { StyleAttrs } from "./styleAttrs";

/** Of everything that stands for a piece of the file. */
interface TracedAttrs {
  /**
   * Stays with a node through all edits, and so tells which pieces of the file it was: several where
   * the author joined paragraphs.
   */
  _origins: readonly object[] | null;
}

/** Of what can name a style or a list. */
interface DefinedAttrs {
  /** What text from another book brought along, for this book to define it too. */
  _definitions: Definitions | null;
}

/**
 * The attributes of the editing document's nodes. null says that nothing is set. Paragraphs and
 * tables keep the file's units (twips, half-points); pictures, shapes and boxes use CSS pixels.
 */
export interface ParagraphAttrs extends StyleAttrs, TracedAttrs, DefinedAttrs {
  paraId: string | null;
  textId: string | null;
  listNumFmt: string | null;
  listIsBullet: boolean | null;
  listMarker: string | null;
  styleId: string | null;
  /** Run formatting of the paragraph mark and style; in an empty paragraph that of the next text. */
  defaultTextFormatting: TextFormatting | null;
  /** Set when a section ends with this paragraph: how the break behind it acts. */
  sectionBreakType: "nextPage" | "continuous" | "oddPage" | "evenPage" | null;
  markChange: MarkChange | null;
  /** The page set-up of the section that ends here, as read. */
  sectionProperties: SectionProperties | null;
  bookmarks: readonly { readonly id: number; readonly name: string }[] | null;
  _originalFormatting: ParagraphFormatting | null;
  /** What the paragraph has from its style, which another style takes away. */
  _styleFormatting: ParagraphFormatting | null;
}

export interface PageBreakAttrs extends TracedAttrs {
  markChange: MarkChange | null;
}

/** `horizontal` and `vertical` keep the file's offsets in EMU. */
export interface ImagePosition {
  horizontal?: ImageAxisPosition;
  vertical?: ImageAxisPosition;
}
export interface ImageAxisPosition {
  relativeTo?: string;
  posOffset?: number;
  align?: string;
}

export type DisplayMode = "inline" | "float" | "block";
export type CssFloat = "left" | "right" | "none";

export interface ImageAttrs {
  src: string;
  alt: string | null;
  title: string | null;
  width: number | null;
  height: number | null;
  rId: string | null;
  wrapType: WrapType;
  displayMode: DisplayMode;
  cssFloat: CssFloat | null;
  transform: string | null;
  distTop: number | null;
  distBottom: number | null;
  distLeft: number | null;
  distRight: number | null;
  position: ImagePosition | null;
  borderWidth: number | null;
  borderColor: string | null;
  borderStyle: string | null;
  wrapText: string | null;
  /** Keeps a picture that the book lacks: `src` only names it. */
  _picture: PackedPicture | null;
}

export interface TextBoxAttrs extends TracedAttrs {
  width: number;
  height: number | null;
  textBoxId: string | null;
  fillColor: string | null;
  outlineWidth: number | null;
  outlineColor: string | null;
  outlineStyle: string | null;
  marginTop: number;
  marginBottom: number;
  marginLeft: number;
  marginRight: number;
  verticalAlign: string | null;
  displayMode: DisplayMode;
  cssFloat: CssFloat | null;
  wrapType: WrapType;
}

export interface ShapeAttrs {
  shapeType: string;
  shapeId: string | null;
  width: number;
  height: number;
  fillColor: string | null;
  fillType: "solid" | "gradient" | "none";
  gradientType: string | null;
  gradientAngle: number | null;
  /** JSON text of a list of { position, color }. */
  gradientStops: string | null;
  outlineWidth: number;
  outlineColor: string;
  outlineStyle: string;
  transform: string | null;
  displayMode: DisplayMode;
  cssFloat: CssFloat | null;
  wrapType: WrapType;
  shadowColor: string | null;
  shadowBlur: number | null;
  shadowOffsetX: number | null;
  shadowOffsetY: number | null;
  glowColor: string | null;
  glowRadius: number | null;
}

export interface FieldAttrs {
  fieldType: string;
  instruction: string;
  displayText: string;
  /** The same text where parts of it look different, with what each has beside the node's marks. */
  parts: readonly { text: string; formatting: TextFormatting }[] | null;
  fieldKind: "simple" | "complex";
  fldLock: boolean;
  dirty: boolean;
}

export interface SdtAttrs {
  sdtType: SdtType;
  alias: string | null;
  tag: string | null;
  lock: string | null;
  placeholder: string | null;
  showingPlaceholder: boolean;
  dateFormat: string | null;
  /** JSON text of a list of { displayText, value }. */
  listItems: string | null;
  checked: boolean | null;
}

export interface MathAttrs {
  display: "inline" | "block";
  ommlXml: string;
  plainText: string;
}

/** Twips. */
export interface SideMargins {
  top?: number;
  bottom?: number;
  left?: number;
  right?: number;
}

export interface TableAttrs extends TracedAttrs, DefinedAttrs {
  styleId: string | null;
  width: number | null;
  widthType: string | null;
  justification: "left" | "center" | "right" | null;
  columnWidths: readonly number[] | null;
  floating: FloatingTableProperties | null;
  cellMargins: SideMargins | null;
  look: TableLook | null;
  _originalFormatting: TableFormatting | null;
}

export interface TableRowAttrs extends TracedAttrs {
  height: number | null;
  heightRule: "auto" | "atLeast" | "exact" | null;
  isHeader: boolean;
  /** Says that the whole row was inserted or deleted. */
  markChange: MarkChange | null;
  _originalFormatting: TableRowFormatting | null;
}

export interface CellBorders {
  top?: BorderSpec;
  bottom?: BorderSpec;
  left?: BorderSpec;
  right?: BorderSpec;
}

export interface TableCellAttrs extends TracedAttrs {
  colspan: number;
  rowspan: number;
  /** Pixels for each spanned column, once the author has dragged a column's edge. */
  colwidth: readonly number[] | null;
  width: number | null;
  /** With "pct" the width is in whole percent. */
  widthType: string | null;
  verticalAlign: "top" | "center" | "bottom" | null;
  backgroundColor: string | null;
  borders: CellBorders | null;
  margins: SideMargins | null;
  textDirection: string | null;
  noWrap: boolean;
  /** Says that the cell came or went, as all cells of a column do with it. */
  markChange: MarkChange | null;
  _originalFormatting: TableCellFormatting | null;
}

/** The side to which a drawing floats; null when it does not. */
export const floatSide = (drawing: Pick<ImageAttrs, "displayMode" | "cssFloat">) =>
  drawing.displayMode === "float" && drawing.cssFloat !== "none" ? drawing.cssFloat : null;

// The toolkit types attributes loosely; these accessors are the one place that says what they are.
export const paragraphAttrs = (node: Node) => node.attrs as ParagraphAttrs;
export const imageAttrs = (node: Node) => node.attrs as ImageAttrs;
export const textBoxAttrs = (node: Node) => node.attrs as TextBoxAttrs;
export const shapeAttrs = (node: Node) => node.attrs as ShapeAttrs;
export const fieldAttrs = (node: Node) => node.attrs as FieldAttrs;
export const sdtAttrs = (node: Node) => node.attrs as SdtAttrs;
export const mathAttrs = (node: Node) => node.attrs as MathAttrs;
export const objectAttrs = (node: Node) => node.attrs as EmbeddedObject;
export const tableAttrs = (node: Node) => node.attrs as TableAttrs;
export const tableRowAttrs = (node: Node) => node.attrs as TableRowAttrs;
export const tableCellAttrs = (node: Node) => node.attrs as TableCellAttrs;
