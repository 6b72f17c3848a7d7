/** What the page's own storage holds under a key; null for nothing that can be read. */
export function readStored(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) || "null");
  } catch {
    return null; // no storage, or no JSON in it
  }
}

/**
 * For small things that may be lost: a storage that is full or closed keeps what it had. What the author has
 * entered belongs into a `KeptValue`.
 */
export function keepStored(key: string, value: unknown): void {
  try {
    localStorage.setItem(key, JSON.stringify(value));
  } catch {
    // The page goes on with what it has in mind.
  }
}

export function forgetStored(key: string): void {
  try {
    localStorage.removeItem(key);
  } catch {
    // Without a storage there is nothing to forget.
  }
}
