/*
 * Fetches a book's manuscript, PDF export and thumbnail, and hands them on as `File` objects or a
 * data address. The manuscript is asked for inside `inTurn` under the book's id, checked against
 * the ETag stored beside the cached bytes, and its ETag goes to `noteKnownText`, from where the
 * next draft takes what it replaces. The thumbnail is answered from the cache without asking the
 * service, and the PDF is requested anew on each call.
 */
import { CACHE_TTLS, cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { type DocxBytes, makeDocxFile } from "../docxFile";
import { logger } from "../logger";
import type { Credentials } from "../records/userProfile";
import { download, fileNameOf } from "../request/download";
import { ServiceUnreachable } from "../request/fetchFromService";
import { inTurn } from "../request/manuscriptTurns";
import { serviceUrl } from "../request/serviceUrl";
import { noteKnownText } from "./knownTexts";

/** The parts of a file, which not every database keeps together. */
interface CachedFile {
  name: string;
  bytes: DocxBytes;
  /** What the service calls this text. */
  etag?: string;
}

/**
 * The book's text as the author last left it, here or in another window. The one that was fetched before
 * serves where the service has no other, or can't be reached.
 */
export const getManuscriptFile = (bookId: string, ...author: Credentials) =>
  inTurn(bookId, async () => {
    const key = cacheKeys.manuscript(bookId);
    const cached = await cacheService.get<CachedFile>(key);
    try {
      const url = serviceUrl("/api/books/:bookId/docx", [bookId]);
      logger.debug("Fetching manuscript from server", { url });
      const failure = "Failed to fetch manuscript";
      const knownEtag = cached?.etag;
      const response = await download({ url, author, knownEtag, failure });
      // 304 means that the text behind `knownEtag` is still the current one, so the bytes come
      // from the cache.
      if (cached && response.status === 304) return takeCached(bookId, cached);
      // The ending matters: `manuscriptFile` picks the type by it, so an answer without a name
      // counts as a DOCX.
      const name = fileNameOf(response) ?? "manuscript.docx";
      const etag = response.headers.get("ETag") ?? undefined;
      const fetched: CachedFile = { name, bytes: await response.blob(), etag };
      noteKnownText(bookId, etag);
      await cacheService.set(key, fetched, { ttl: CACHE_TTLS.MANUSCRIPT_FILE });
      logger.debug("Manuscript file cached successfully");
      return manuscriptFile(fetched);
    } catch (error) {
      // Only an unreachable service lets the cached text stand in. Other failures reach the caller
      // even when there is a copy.
      if (cached && error instanceof ServiceUnreachable) return takeCached(bookId, cached);
      const { message, stack } = error as Error;
      logger.error("Error in getManuscriptFile:", { message, stack });
      throw error;
    }
  });

/**
 * Notes the ETag again because `knownTexts` holds its map in memory only: after a reload the cache
 * may still have the text while the map is empty.
 */
function takeCached(bookId: string, cached: CachedFile): File {
  logger.debug("Manuscript file loaded from cache");
  noteKnownText(bookId, cached.etag);
  return manuscriptFile(cached);
}

/** The service lays the book out as a PDF. */
export async function exportBookPdf(bookId: string, ...author: Credentials): Promise<File> {
  const url = serviceUrl("/api/books/:bookId/export/pdf", [bookId]);
  const response = await download({ url, author, failure: "PDF export failed" });
  return pdfFile(await response.arrayBuffer(), fileNameOf(response) ?? "manuscript.pdf");
}

/** The picture of the book's first page as a data address. */
export async function getThumbnailDataUrl(bookId: string, ...author: Credentials): Promise<string> {
  const key = cacheKeys.thumbnail(bookId);
  const cached = await cacheService.get<string>(key);
  // An empty string counts as missing, too, and is fetched again.
  if (cached) {
    logger.debug("Thumbnail loaded from cache", { bookId });
    return cached;
  }
  try {
    const url = serviceUrl("/api/books/:bookId/thumbnail", [bookId]);
    logger.debug("Fetching thumbnail from server", { url, bookId });
    const failure = "Failed to fetch thumbnail";
    const response = await download({ url, author, withCookies: true, failure });
    const address = await dataAddress(await response.blob());
    // Not awaited, so the picture can be shown before the cache has it.
    void cacheService.set(key, address, { ttl: CACHE_TTLS.MANUSCRIPT_FILE });
    logger.debug("Thumbnail fetched and cached successfully", { bookId });
    return address;
  } catch (error) {
    logger.error("Error in getThumbnailDataUrl:", { bookId, error: String(error) });
    throw error;
  }
}

export const pdfFile = (bytes: BlobPart, name: string) =>
  new File([bytes], name, { type: "application/pdf" });

/**
 * Goes by the name alone, in any case of letters: "Novel.DOCX" becomes a DOCX, and a name with
 * another ending or none a PDF.
 */
const manuscriptFile = ({ name, bytes }: CachedFile) =>
  /\.docx$/i.test(name) ? makeDocxFile(bytes, name) : pdfFile(bytes, name);

/**
 * `btoa` takes only characters up to 255, so each byte becomes one character first: the bytes 77,
 * 97, 110 give "Man" and then "TWFu".
 */
async function dataAddress(image: Blob): Promise<string> {
  const bytes = new Uint8Array(await image.arrayBuffer());
  const characters = Array.from(bytes, (byte) => String.fromCharCode(byte)).join("");
  return `data:${image.type};base64,${btoa(characters)}`;
}
