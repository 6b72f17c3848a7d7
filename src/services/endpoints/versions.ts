import { makeDocxFile } from "../docxFile";
import type { Credentials, UserEmail } from "../records/userProfile";
import { download, fileNameOf } from "../request/download";
import { formOf } from "../request/formOf";
import { inTurn } from "../request/manuscriptTurns";
import { serviceUrl } from "../request/serviceUrl";
import { withRetries } from "../request/withRetries";
import { changeManuscript } from "./changeManuscript";
import { knownText, windowName } from "./knownTexts";

const ask = withRetries(2, 1000);

/** The request as a change of the book's text. */
const changing =
  <Given extends unknown[], Answer>(
    request: (bookId: string, ...given: Given) => Promise<Answer>,
  ) =>
  (bookId: string, ...given: Given) =>
    changeManuscript(bookId, () => request(bookId, ...given));

/**
 * Replaces the draft: the text of the book as the author last left it. A DOCX that is still being written
 * may be promised, so that whoever asks for the book from now on waits for it. Null sends nothing.
 */
export const saveBookDraft = (
  bookId: string,
  docx: File | BlobPart | Promise<BlobPart | null>,
  ...author: Credentials
) =>
  changeManuscript(bookId, async () => {
    const content = await docx;
    if (content === null) return undefined;
    const file = content instanceof File ? content : makeDocxFile(content, "draft.docx");
    const body = formOf({ file, replaces: knownText(bookId), sender: windowName });
    return withRetries(1, 500)("PUT /api/books/:bookId/draft")(bookId, body, ...author);
  });

export const discardBookDraft = changing(ask("DELETE /api/books/:bookId/draft"));

export const listBookVersions = ask("GET /api/books/:bookId/versions");

/** Keeps the text that the service has now as a version, or another one that is none yet. */
export function createBookSnapshot(
  bookId: string,
  label: string,
  token: string,
  userEmail?: UserEmail,
  docx?: ArrayBuffer,
) {
  const body = docx ? formOf({ label, file: makeDocxFile(docx, "version.docx") }) : { label };
  return inTurn(bookId, () =>
    ask("POST /api/books/:bookId/versions")(bookId, body, token, userEmail),
  );
}

/** Makes the draft the book's next published version. */
export const publishBookVersion = changing(withRetries(1, 1000)("POST /api/books/:bookId/publish"));

/** Puts a version's text into the draft. */
export const restoreBookVersion = changing(
  ask("POST /api/books/:bookId/versions/:versionId/restore"),
);

/** Publishes an older text as a new version. */
export const promoteBookVersion = changing(
  ask("POST /api/books/:bookId/versions/:versionId/promote"),
);

export async function downloadBookVersion(
  bookId: string,
  versionId: string,
  ...author: Credentials
): Promise<File> {
  const url = serviceUrl("/api/books/:bookId/versions/:versionId/download", [bookId, versionId]);
  const response = await download({ url, author, failure: "Failed to download version" });
  return makeDocxFile(await response.arrayBuffer(), fileNameOf(response) ?? "version.docx");
}
