/**
 * Without this, Chromium refuses a book of more than 500 MB as a file, and in its database too: it finds out
 * how much room there is only when it takes a blob from a stream.
 */
export function allowLargeBlobs(): void {
  void new Response(new Blob(["."]).stream()).blob();
}
