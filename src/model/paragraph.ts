import type { Image, Shape } from "./drawing";
import type {
  ParagraphFormatting,
  ParagraphPropertyChange,
  RunPropertyChange,
  TextFormatting,
  TrackedChangeInfo,
} from "./formatting";
import type { SectionProperties } from "./section";

export type Paragraph = Readonly<{
  type: "paragraph";
  content: readonly ParagraphContent[];
  paraId?: string;
  textId?: string;
  formatting?: ParagraphFormatting;
  propertyChanges?: readonly ParagraphPropertyChange[];
  /** What became of its end: settled, the paragraph may go on with the next one. */
  markChanges?: readonly Change[];
  /** Set on the last paragraph of a section. */
  sectionProperties?: SectionProperties;
  listRendering?: ListRendering;
}>;

/** Who did what, and when. */
export type Change = Readonly<{
  type: "insertion" | "deletion" | "moveFrom" | "moveTo";
  info: TrackedChangeInfo;
}>;

/** A move is an insertion in one place and a deletion in another. */
export const kindOf = ({ type }: Change): MarkChange["type"] =>
  type === "insertion" || type === "moveTo" ? "insertion" : "deletion";

/** What the editing document shows of the changes of an end, a row or a page break. */
export type MarkChange = Readonly<{
  type: "insertion" | "deletion";
  info: TrackedChangeInfo;
  /** The insertion of what was deleted later. */
  insertion?: TrackedChangeInfo;
}>;

/** How the list number or bullet of a paragraph reads. */
export type ListRendering = Readonly<{
  level: number;
  numId: number;
  marker: string;
  isBullet: boolean;
  numFmt: string;
}>;

export type ParagraphContent =
  | Run
  | Hyperlink
  | BookmarkStart
  | BookmarkEnd
  | SimpleField
  | ComplexField
  | InlineSdt
  | TrackedChange
  | MoveRangeStart
  | MoveRangeEnd
  | CommentRangeMarker
  | MathEquation
  | RawXml;

export type Run = Readonly<{
  type: "run";
  content: readonly RunContent[];
  formatting?: TextFormatting;
  propertyChanges?: readonly RunPropertyChange[];
}>;

export const isRun = (item: ParagraphContent): item is Run => item.type === "run";

export type RunContent =
  | Readonly<{ type: "text"; text: string; preserveSpace?: true }>
  | Readonly<{ type: "tab" }>
  | Readonly<{
      type: "break";
      breakType?: "page" | "column" | "textWrapping";
      clear?: "none" | "left" | "right" | "all";
    }>
  | Readonly<{
      type: "symbol";
      font: string;
      /** The character's code in hexadecimal digits. */
      char: string;
    }>
  | Readonly<{ type: "footnoteRef"; id: number }>
  | Readonly<{ type: "endnoteRef"; id: number }>
  | Readonly<{
      type: "fieldChar";
      charType: "begin" | "separate" | "end";
      fldLock?: true;
      dirty?: true;
    }>
  | Readonly<{ type: "instrText"; text: string }>
  | Readonly<{ type: "softHyphen" }>
  | Readonly<{ type: "noBreakHyphen" }>
  | Readonly<{ type: "drawing"; image: Image }>
  | Readonly<{ type: "shape"; shape: Shape }>
  | RawXml;

/** A chart, an embedded object or the like, kept as the element's text and written back as it is. */
export type RawXml = Readonly<{ type: "rawXml"; xml: string }>;

export type Hyperlink = Readonly<{
  type: "hyperlink";
  children: readonly LinkChild[];
  rId?: string;
  href?: string;
  anchor?: string;
  tooltip?: string;
  /** The frame in which the link opens. */
  target?: string;
  history?: boolean;
  docLocation?: string;
}>;

export type LinkChild = Run | BookmarkStart | BookmarkEnd;

export const isLinkChild = (item: ParagraphContent): item is LinkChild =>
  item.type === "run" || item.type === "bookmarkStart" || item.type === "bookmarkEnd";

export type BookmarkStart = Readonly<{
  type: "bookmarkStart";
  id: number;
  name: string;
  colFirst?: number;
  colLast?: number;
}>;
export type BookmarkEnd = Readonly<{ type: "bookmarkEnd"; id: number }>;

export type SimpleField = Readonly<{
  type: "simpleField";
  instruction: string;
  fieldType: string;
  content: readonly Run[];
  fldLock?: true;
  dirty?: true;
}>;

/** A field built of field characters; the runs that hold those belong to neither list. */
export type ComplexField = Readonly<{
  type: "complexField";
  instruction: string;
  fieldType: string;
  fieldCode: readonly Run[];
  fieldResult: readonly Run[];
  fldLock?: true;
  dirty?: true;
}>;

export type SdtType =
  | "richText"
  | "plainText"
  | "date"
  | "dropdown"
  | "comboBox"
  | "checkbox"
  | "picture"
  | "buildingBlockGallery"
  | "group";

export type SdtProperties = Readonly<{
  sdtType: SdtType;
  alias?: string;
  tag?: string;
  lock?: string;
  placeholder?: string;
  showingPlaceholder?: boolean;
  dateFormat?: string;
  listItems?: readonly Readonly<{ displayText: string; value: string }>[];
  checked?: boolean;
}>;

/** A content control inside a paragraph. */
export type InlineSdt = Readonly<{
  type: "inlineSdt";
  properties: SdtProperties;
  content: readonly ChangeableContent[];
}>;

/** Text can stand in several, one in the other, such as words that were moved here and cut later. */
export type TrackedChange = Change & Readonly<{ content: readonly ChangeableContent[] }>;

/** What a tracked change can hold, and so can a content control. */
export type ChangeableContent = Run | Hyperlink | TrackedChange;

export const isTrackedChange = (item: ParagraphContent): item is TrackedChange => "info" in item;

export const isChangeable = (item: ParagraphContent): item is ChangeableContent =>
  item.type === "run" || item.type === "hyperlink" || isTrackedChange(item);

export type MoveRangeStart = Readonly<{
  type: "moveFromRangeStart" | "moveToRangeStart";
  id: number;
  name: string;
}>;
export type MoveRangeEnd = Readonly<{ type: "moveFromRangeEnd" | "moveToRangeEnd"; id: number }>;
export type CommentRangeMarker = Readonly<{
  type: "commentRangeStart" | "commentRangeEnd";
  id: number;
}>;

export const isCommentRangeMarker = (
  item: ParagraphContent | RunContent,
): item is CommentRangeMarker =>
  item.type === "commentRangeStart" || item.type === "commentRangeEnd";

export type MathEquation = Readonly<{
  type: "mathEquation";
  display: "inline" | "block";
  /** The whole equation element as text, written back unchanged. */
  ommlXml: string;
  plainText?: string;
}>;
