/*
 * Makes a book on the service from a title, tags and perhaps a manuscript. The file comes first,
 * either the picked one or a blank DOCX, because the record takes its name from it; then both are
 * sent together. A failure in any step rejects the whole call and is left to the caller.
 */
import { createBlankDocx } from "../../services/blankDocx";
import { makeDocxFile } from "../../services/docxFile";
import { createBook } from "../../services/endpoints/books";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserEmail } from "../../services/records/userProfile";
import { blankFileName, storedFileName } from "../newBook/manuscriptFile";

export interface NewBook {
  title: string;
  tags: string[];
  /** Null for a book that begins with a blank page. */
  manuscript: File | null;
}

/** Has the service make a book. Answers it with the file that was sent. */
export async function createNewBook(
  { title, tags, manuscript }: NewBook,
  token: string,
  userEmail: UserEmail,
): Promise<{ book: BookRecord; sent: File }> {
  // The name of a `File` is read-only, so the picked one is wrapped in a new `File` to carry the
  // stored name, with the same content and type.
  const sent = manuscript
    ? new File([manuscript], storedFileName(manuscript.name), { type: manuscript.type })
    : makeDocxFile(await createBlankDocx(), blankFileName(title));
  const record: BookRecord = {
    id: "",
    title,
    fileName: sent.name,
    pageCount: 1,
    criticId: "",
    seriesId: "",
    version: 1,
    createdAt: Date.now(),
    analysisOptions: {
      plotAnalysis: true,
      pacing: true,
      dialogue: true,
      dialogueDistinctiveness: true,
      marketAnalysis: true,
      readability: true,
      worldbuilding: true,
      characterAnalysis: true,
      audiencePersonaAnalysis: true,
      sensitivityAnalysis: true,
    },
    versionTags: tags,
  };
  return { book: await createBook(record, sent, token, userEmail), sent };
}
