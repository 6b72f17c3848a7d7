// The page fetches bytes like a file, which is much faster than a message that holds them.

const FOLDER = "/.bytes/";

const waiting = new Map<string, Uint8Array>();
let nextNumber = 1;

/** The path at which the page fetches them, once. */
export function keepForPage(bytes: Uint8Array): string {
  const path = FOLDER + nextNumber++;
  waiting.set(path, bytes);
  return path;
}

export function takeForPage(path: string): Uint8Array | undefined {
  const bytes = waiting.get(path);
  waiting.delete(path);
  return bytes;
}
