import { makeDocxFile } from "../docxFile";
import type { BookRecord } from "../records/bookRecord";
import type { BookVersionEntry } from "../records/bookVersionEntry";
import { apiRequest } from "../request/apiRequest";
import { download, fileNameOf } from "../request/download";
import { inTurn } from "../request/manuscriptTurns";
import { pathSegment } from "../request/pathSegment";
import { bookPath } from "./books";
import { changeManuscript } from "./changeManuscript";
import { knownText, windowName } from "./knownTexts";

/**
 * Replaces the draft: the text of the book as the author last left it. A DOCX that is still being written
 * may be promised, so that whoever asks for the book from now on waits for it. Null sends nothing.
 */
export async function saveBookDraft(
  bookId: string,
  docx: File | BlobPart | Promise<BlobPart | null>,
  token: string,
  userEmail?: string,
) {
  const path = bookPath(bookId, "/draft");
  return changeManuscript(bookId, async () => {
    const content = await docx;
    if (content === null) return undefined;
    const body = new FormData();
    body.append("file", content instanceof File ? content : makeDocxFile(content, "draft.docx"));
    const known = knownText(bookId);
    if (known) body.append("replaces", known);
    body.append("sender", windowName);
    const options = { method: "PUT", body };
    return apiRequest(path, options, token, 1, 500, userEmail);
  });
}

export async function discardBookDraft(bookId: string, token: string, userEmail?: string) {
  const path = bookPath(bookId, "/draft");
  return changeManuscript(bookId, () =>
    apiRequest(path, { method: "DELETE" }, token, 2, 1000, userEmail),
  );
}

export const listBookVersions = async (bookId: string, token: string, userEmail?: string) =>
  apiRequest<{ versions: BookVersionEntry[] }>(
    bookPath(bookId, "/versions"),
    {},
    token,
    2,
    1000,
    userEmail,
  );

/** Keeps the text that the service has now as a version, or another one that is none yet. */
export async function createBookSnapshot(
  bookId: string,
  label: string,
  token: string,
  userEmail?: string,
  docx?: ArrayBuffer,
) {
  const path = bookPath(bookId, "/versions");
  const form = new FormData();
  form.append("label", label);
  if (docx) form.append("file", makeDocxFile(docx, "version.docx"));
  const options = { method: "POST", body: docx ? form : { label } };
  return inTurn(bookId, () => apiRequest(path, options, token, 2, 1000, userEmail));
}

/** Makes the draft the book's next published version. */
export async function publishBookVersion(
  bookId: string,
  body: { label?: string },
  token: string,
  userEmail?: string,
) {
  const path = bookPath(bookId, "/publish");
  const options = { method: "POST", body };
  return changeManuscript(bookId, () =>
    apiRequest<{ book: BookRecord }>(path, options, token, 1, 1000, userEmail),
  );
}

/** Puts a version's text into the draft. */
export async function restoreBookVersion(
  bookId: string,
  versionId: string,
  token: string,
  userEmail?: string,
) {
  const path = versionPath(bookId, versionId, "restore");
  return changeManuscript(bookId, () =>
    apiRequest(path, { method: "POST" }, token, 2, 1000, userEmail),
  );
}

/** Publishes an older text as a new version. */
export async function promoteBookVersion(
  bookId: string,
  versionId: string,
  body: { label?: string; notes?: string },
  token: string,
  userEmail?: string,
) {
  const path = versionPath(bookId, versionId, "promote");
  const options = { method: "POST", body };
  return changeManuscript(bookId, () =>
    apiRequest<{ book: BookRecord }>(path, options, token, 2, 1000, userEmail),
  );
}

export async function downloadBookVersion(
  bookId: string,
  versionId: string,
  token: string,
  userEmail?: string,
): Promise<File> {
  const path = versionPath(bookId, versionId, "download");
  const failure = "Failed to download version";
  const response = await download({ path, token, userEmail, failure });
  return makeDocxFile(await response.arrayBuffer(), fileNameOf(response) ?? "version.docx");
}

const versionPath = (bookId: string, versionId: string, action: string) =>
  bookPath(bookId, `/versions/${pathSegment(versionId)}/${action}`);
