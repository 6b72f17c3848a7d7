/** One stored text of a book: a published version, or a checkpoint before a change. */
export interface BookVersionEntry {
  id: string;
  label?: string;
  /** Milliseconds since 1970, or a date as text. */
  createdAt?: number | string;
  /** Bytes of the DOCX. */
  size?: number;
  wordCount?: number;
  /** How it came about: "manual", "pre-replace", "import" or another text. */
  source?: string;
}
