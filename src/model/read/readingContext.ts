import type { BlockContent, MediaFile, Relationship } from "../document";
import type { NumberingMap } from "../numberingMap";
import type { Theme } from "../theme";
import type { StyleMap } from "./parseStyles";
import type { XmlElement } from "./xml";

/** What the readers of paragraphs and tables know about the rest of the package. */
export type ReadingContext = Readonly<{
  styles?: StyleMap;
  /** Left out when no style hides its text. */
  hidingStyles?: ReadonlySet<string>;
  theme?: Theme;
  numbering?: NumberingMap;
  /** The relationships of the part that is being read. */
  rels?: ReadonlyMap<string, Relationship>;
  media?: ReadonlyMap<string, MediaFile>;
  trace?: ReadingTrace;
}>;

/** Follows what became of each element, for those who write the records back. */
export type ReadingTrace = Readonly<{
  /** `record` was read from `element`; later calls for the same record name elements around that. */
  read: (record: object, element: XmlElement) => void;
  /** `record` was made of the records `parts`, or is a piece of their only one. */
  join: (record: object, parts: readonly object[]) => void;
}>;

/**
 * Reads the paragraphs and tables inside an element such as a table cell, in document order. The
 * reader of the list around a table hands this to `parseTable(table, parseBlocks)`, since list
 * numbers and markers between blocks run on through the cells.
 */
export type ParseBlocks = (container: XmlElement) => BlockContent[];
