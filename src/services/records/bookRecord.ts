import type { AnalysisOptions } from "./analysisOptions";
import type { ChapterCritique, ManuscriptAnalysis } from "./manuscriptAnalysis";

export interface KnownFile {
  name: string;
  /** As `digestOf` answers it. */
  digest: string;
}

/** One book of the author, as the service keeps it. Times are milliseconds since 1970. */
export interface BookRecord {
  /** Empty until the service has created the book. */
  id: string;
  title?: string;
  fileName?: string;
  /** Files on the author's machine: the one from which the book was made, then those it was saved to. */
  knownFiles?: KnownFile[];
  pageCount?: number;
  chapterCount?: number;
  /** The number of the published version, from 1. */
  version?: number;
  versionLabel?: string;
  /** What the author has to know when he opens the book. */
  notice?: string;
  versionTags?: string[];
  seriesId?: string;
  createdAt?: number;
  /** When the cloud draft was last saved; missing when there is none. */
  draftUpdatedAt?: number;
  /** Of the draft. */
  draftWordCount?: number;
  /** Figures of the published version, counted when it was published. */
  versionMetrics?: { wordCount?: number; pageCount?: number; lastCalculated?: number };
  /** Figures of the last analysis, for books without `versionMetrics`. */
  analysisResult?: {
    wordCount?: number;
    pageCount?: number;
    chapterCount?: number;
    avgWordsPerPage?: number;
  };
  /** Where the service stores the manuscript: such a book is saved as versions. */
  gcsPath?: string;
  criticId?: string;
  criticTone?: number;
  criticToneTargets?: Record<string, unknown>;
  analysisOptions?: Partial<AnalysisOptions>;
  deepAnalysisEnabled?: boolean;
  genreAnalysis?: { genre?: string };
  pagesAnalysisComplete?: boolean;
  manuscriptAnalysisComplete?: boolean;
  /** One entry for each page, as in `pageEntityMentions`. */
  pageCritiques?: unknown[];
  pageEntityMentions?: ({ entities?: string[] } | null)[];
  pageExemplaryPassages?: unknown[];
  chapterCritiques?: ChapterCritique[];
  repetitionAnalysis?: Record<string, unknown>;
  manuscriptAnalysis?: ManuscriptAnalysis;
  /** The manuscript that the page opened the book with. Never sent. */
  file?: File;
  /** The whole record and its file are loaded. Never sent. */
  isHydrated?: boolean;
}
