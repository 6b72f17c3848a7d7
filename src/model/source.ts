/**
 * Ties records of the model to the text they were read from. Saving writes a record that is still
 * the very one that was read as that text, character for character; a changed record is a new
 * object and so has none.
 */

/** From `start` up to, not including, `end`, counted in UTF-16 units of the main part's text. */
export type SourceStretch = Readonly<{ start: number; end: number }>;

/** What a list of blocks looks like in the file, in document order. */
export type SourceNode =
  /** A paragraph or table. Of a table, `cells` holds the content of each cell, row by row. */
  | Readonly<{
      type: "block";
      start: number;
      end: number;
      cells?: readonly (readonly SourceNode[])[];
    }>
  /** A content control or custom XML around blocks; `content` lies between the two inner offsets. */
  | Readonly<{
      type: "wrapper";
      start: number;
      contentStart: number;
      contentEnd: number;
      end: number;
      content: readonly SourceNode[];
    }>
  /** Anything else between blocks: a bookmark, a comment range, the body's section properties. */
  | Readonly<{ type: "other"; name: string; start: number; end: number }>;

export type MainPartSource = Readonly<{
  /** The archive entry that holds the main part, as written. */
  entry: string;
  nodes: readonly SourceNode[];
}>;

type SourceEntry = SourceStretch & Readonly<{ source: MainPartSource }>;

const entries = new WeakMap<object, SourceEntry>();
const recordsAsRead = new WeakSet<object>();
const predecessors = new WeakMap<object, object>();

export function rememberSource(record: object, source: MainPartSource, stretch: SourceStretch) {
  entries.set(record, { source, start: stretch.start, end: stretch.end });
}

/** Where `record` was read from in `source`; null for a new or changed record, or a foreign one. */
export function sourceOf(record: object, source: MainPartSource): SourceStretch | null {
  const entry = entries.get(record);
  return entry?.source === source ? entry : null;
}

/** For records outside the main part (headers, comments, numbering …), which are written whole. */
export function rememberAsRead(record: object) {
  recordsAsRead.add(record);
}

export const isAsRead = (record: object) => recordsAsRead.has(record);

/** Says that an edit made `next` out of `previous`, so that the writer finds its old place. */
export function rememberPredecessor(next: object, previous: object) {
  predecessors.set(next, predecessors.get(previous) ?? previous);
}

/** The record as read from which `record` came to be by editing, or `record` itself. */
export const recordAsRead = (record: object): object => predecessors.get(record) ?? record;
