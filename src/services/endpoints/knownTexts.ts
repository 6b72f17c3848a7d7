const etags = new Map<string, string>();

/**
 * What the service calls the text of a book that this page has last read or written. Sent along with the
 * next draft, it lets the service keep what another window has saved since.
 */
export const knownText = (bookId: string): string | undefined => etags.get(bookId);

export function noteKnownText(bookId: string, etag: string | undefined): void {
  if (etag) etags.set(bookId, etag);
}
