import { makeDocxFile } from "../docxFile";
import type { UserEmail } from "../records/userProfile";
import { apiRequest } from "../request/apiRequest";
import { download, fileNameOf } from "../request/download";
import { formOf } from "../request/formOf";
import { inTurn } from "../request/manuscriptTurns";
import { serviceUrl } from "../request/serviceUrl";
import { withRetries } from "../request/withRetries";
import { changeManuscript } from "./changeManuscript";
import { knownText, windowName } from "./knownTexts";

const ask = withRetries(2, 1000);

/**
 * Replaces the draft: the text of the book as the author last left it. A DOCX that is still being written
 * may be promised, so that whoever asks for the book from now on waits for it. Null sends nothing.
 */
export async function saveBookDraft(
  bookId: string,
  docx: File | BlobPart | Promise<BlobPart | null>,
  token: string,
  userEmail?: UserEmail,
) {
  return changeManuscript(bookId, async () => {
    const content = await docx;
    if (content === null) return undefined;
    const file = content instanceof File ? content : makeDocxFile(content, "draft.docx");
    const body = formOf({ file, replaces: knownText(bookId), sender: windowName });
    const options = { method: "PUT", params: { bookId }, body } as const;
    return apiRequest("/api/books/:bookId/draft", options, token, 1, 500, userEmail);
  });
}

export async function discardBookDraft(bookId: string, token: string, userEmail?: UserEmail) {
  const options = { method: "DELETE", params: { bookId } } as const;
  return changeManuscript(bookId, () => ask("/api/books/:bookId/draft", options, token, userEmail));
}

export const listBookVersions = (bookId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/books/:bookId/versions", { params: { bookId } }, token, userEmail);

/** Keeps the text that the service has now as a version, or another one that is none yet. */
export async function createBookSnapshot(
  bookId: string,
  label: string,
  token: string,
  userEmail?: UserEmail,
  docx?: ArrayBuffer,
) {
  const body = docx ? formOf({ label, file: makeDocxFile(docx, "version.docx") }) : { label };
  const options = { method: "POST", params: { bookId }, body } as const;
  return inTurn(bookId, () => ask("/api/books/:bookId/versions", options, token, userEmail));
}

/** Makes the draft the book's next published version. */
export async function publishBookVersion(
  bookId: string,
  body: { label?: string },
  token: string,
  userEmail?: UserEmail,
) {
  const options = { method: "POST", params: { bookId }, body } as const;
  return changeManuscript(bookId, () =>
    apiRequest("/api/books/:bookId/publish", options, token, 1, 1000, userEmail),
  );
}

/** Puts a version's text into the draft. */
export async function restoreBookVersion(
  bookId: string,
  versionId: string,
  token: string,
  userEmail?: UserEmail,
) {
  const options = { method: "POST", params: { bookId, versionId } } as const;
  return changeManuscript(bookId, () =>
    ask("/api/books/:bookId/versions/:versionId/restore", options, token, userEmail),
  );
}

/** Publishes an older text as a new version. */
export async function promoteBookVersion(
  bookId: string,
  versionId: string,
  body: { label?: string; notes?: string },
  token: string,
  userEmail?: UserEmail,
) {
  const options = { method: "POST", params: { bookId, versionId }, body } as const;
  return changeManuscript(bookId, () =>
    ask("/api/books/:bookId/versions/:versionId/promote", options, token, userEmail),
  );
}

export async function downloadBookVersion(
  bookId: string,
  versionId: string,
  token: string,
  userEmail?: UserEmail,
): Promise<File> {
  const path = "/api/books/:bookId/versions/:versionId/download";
  const url = serviceUrl(path, { bookId, versionId });
  const failure = "Failed to download version";
  const response = await download({ url, token, userEmail, failure });
  return makeDocxFile(await response.arrayBuffer(), fileNameOf(response) ?? "version.docx");
}
