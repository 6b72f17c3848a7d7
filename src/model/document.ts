import type { NumberingDefinitions } from "./numberingDefinitions";
import type { Paragraph } from "./paragraph";
import type { HeaderFooterKind, SectionProperties } from "./section";
import type { PartSource } from "./source";
import type { StyleDefinitions } from "./styleDefinitions";
import type { Table } from "./table";
import type { Theme } from "./theme";

/** The result of reading one DOCX package. */
export type Document = Readonly<{
  package: DocxPackage;
  /** The package's bytes as read. The writer copies from them what it does not write itself. */
  originalBuffer?: ArrayBuffer;
  templateVariables?: readonly string[];
  warnings?: readonly string[];
  /** Where the blocks stand in the text of the main part; absent for a document made here. */
  source?: PartSource;
  /** Only the first pages have been read so far; a `RestOfDocument` is on its way. */
  isBeginning?: true;
}>;

/** What a document has beyond its beginning. The body holds the blocks that follow. */
export type RestOfDocument = Pick<Document, "source" | "templateVariables"> &
  Readonly<{ body: DocumentBody }>;

export type DocxPackage = Readonly<{
  document: DocumentBody;
  layoutSettings?: LayoutSettings;
  styles?: StyleDefinitions;
  theme: Theme;
  numbering: NumberingDefinitions;
  /** By relationship id of the main part. */
  headers?: ReadonlyMap<string, HeaderFooter>;
  footers?: ReadonlyMap<string, HeaderFooter>;
  footnotes?: readonly Footnote[];
  endnotes?: readonly Endnote[];
  relationships: ReadonlyMap<string, Relationship>;
  media: ReadonlyMap<string, MediaFile>;
  /** Not read from files. */
  properties?: CoreProperties;
}>;

/** What a file says of the layout of all its text, in settings that stay there as they are. */
export type LayoutSettings = Readonly<{
  /** Twips from one tab stop to the next where a paragraph has none of its own. */
  tabInterval?: number;
  /** Two neighbours stand as far apart as both their spaces together, not as the larger one. */
  addsSpaces?: true;
  /** Twips around a paragraph that leaves its spaces to the program, where those are not the usual. */
  automaticSpace?: number;
  /** Tables begin so far before the margin that the text of their cells stands at it. */
  alignsTableText?: true;
}>;

/** What tells one document made here from another. Times are ISO texts. */
export type CoreProperties = Readonly<{ created?: string; modified?: string; title?: string }>;

export type DocumentBody = Readonly<{
  content: readonly BlockContent[];
  /** They partition `content` and hold its very records; after an edit they may be stale. */
  sections?: readonly Section[];
  finalSectionProperties?: SectionProperties;
  comments?: readonly Comment[];
}>;

export type Section = Readonly<{
  properties: SectionProperties;
  content: readonly BlockContent[];
}>;

export type BlockContent = Paragraph | Table;

export type Relationship = Readonly<{
  id: string;
  type: string;
  target: string;
  targetMode?: "External" | "Internal";
}>;

export type MediaFile = Readonly<{
  path: string;
  filename: string;
  mimeType: string;
  data: Uint8Array;
  dataUrl: string;
  /** What pictures name in place of `dataUrl` where they stay packed until they are shown. */
  address?: string;
}>;

export type HeaderFooter = Readonly<{
  type: "header" | "footer";
  /** The reader always says "default"; the section's reference tells the real kind. */
  hdrFtrType: HeaderFooterKind;
  content: readonly BlockContent[];
  /** As for the document itself. */
  source?: PartSource;
}>;

export type NoteType = "normal" | "separator" | "continuationSeparator" | "continuationNotice";

export type Footnote = Readonly<{
  type: "footnote";
  id: number;
  /** The note of which this is a copy that was made here. */
  copyOf?: number;
  noteType: NoteType;
  content: readonly Paragraph[];
}>;

export type Endnote = Readonly<{
  type: "endnote";
  id: number;
  copyOf?: number;
  noteType: NoteType;
  content: readonly Paragraph[];
}>;

export type Comment = Readonly<{
  id: number;
  author: string;
  initials?: string;
  date?: string;
  content: readonly Paragraph[];
  /** The comment that this one answers. */
  parentId?: number;
  /** Whether `parentId` names a tracked change instead: the two are numbered apart. */
  answersChange?: true;
  /** Whether the comment is resolved. */
  done?: boolean;
}>;
