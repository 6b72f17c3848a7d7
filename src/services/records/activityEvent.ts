/** An entry of the activity feed, which comes newest first. */
export interface ActivityEvent {
  id: string;
  /** "created" for a new book, anything else for a new version. */
  type: string;
  bookTitle?: string;
  /** Milliseconds since 1970. */
  timestamp: number;
  /** Words gained or, below 0, lost. */
  wordCountDelta?: number;
  versionNotes?: string;
}
