import type { ParagraphFormatting, TextFormatting } from "../../model/formatting";

/** A place in the text of the body. */
export type DocumentPosition = Readonly<{
  /** Counts the paragraphs of the body from 0; tables and what stands in them do not count. */
  paragraphIndex: number;
  /** Counts the text of the paragraph's own runs, in UTF-16 units, without that of links or fields. */
  offset: number;
}>;

export type DocumentRange = Readonly<{ start: DocumentPosition; end: DocumentPosition }>;

type CommandFields = {
  insertText: { position: DocumentPosition; text: string; formatting?: TextFormatting };
  replaceText: { range: DocumentRange; text: string; formatting?: TextFormatting };
  deleteText: { range: DocumentRange };
  formatText: { range: DocumentRange; formatting: TextFormatting };
  /** With the field `numPr`, even an empty one, the paragraph enters or leaves a list. */
  formatParagraph: { paragraphIndex: number; formatting: ParagraphFormatting };
  applyStyle: { paragraphIndex: number; styleId: string };
  /** The table stands behind the paragraph of the position, or at the end when there is none. */
  insertTable: {
    position: DocumentPosition;
    rows: number;
    columns: number;
    /** The texts of the cells, row by row. */
    data?: readonly (readonly string[])[];
    hasHeader?: boolean;
  };
  insertImage: {
    position: DocumentPosition;
    /** A data URL or an address. */
    src: string;
    /** Pixels; 100 when absent. */
    width?: number;
    height?: number;
    alt?: string;
  };
  /** The link takes the place of the text of the range, and that text unless it has its own. */
  insertHyperlink: { range: DocumentRange; url: string; displayText?: string; tooltip?: string };
  /** Of the paragraph in which the range starts, every link becomes plain text. */
  removeHyperlink: { range: DocumentRange };
  insertParagraphBreak: { position: DocumentPosition };
  splitParagraph: { position: DocumentPosition };
  /** Joins the next `count` paragraphs to this one. */
  mergeParagraphs: { paragraphIndex: number; count: number };
  /** Names a template variable of the document. */
  setVariable: { name: string };
  /** Puts values into the placeholders of the body, such as `{first_name}`. */
  applyVariables: { values: Readonly<Record<string, string>> };
};

export type CommandType = keyof CommandFields;

/** One edit of a document as a record: programs can make, store and send it. */
export type DocumentCommand<Type extends CommandType = CommandType> = {
  [Each in Type]: Readonly<{ type: Each } & CommandFields[Each]>;
}[Type];
