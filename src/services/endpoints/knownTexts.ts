const etags = new Map<string, string>();

/**
 * What the service calls the text of a book that this page has last read or written. Sent along with the
 * next draft, it lets the service keep what another window has saved since.
 */
export const knownText = (bookId: string): string | undefined => etags.get(bookId);

export function noteKnownText(bookId: string, etag: string | undefined): void {
  if (etag) etags.set(bookId, etag);
}

/** Another one each time that the page is opened. The service puts it into the name of a text from here. */
export const windowName = Array.from(crypto.getRandomValues(new Uint8Array(4)), (byte) =>
  byte.toString(16).padStart(2, "0"),
).join("");
