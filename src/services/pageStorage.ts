/** What the page's own storage holds under a key; null for nothing that can be read. */
export function readStored(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) || "null");
  } catch {
    return null; // no storage, or no JSON in it
  }
}

/**
 * For things that may be lost: a storage that is full or closed keeps what it had, and the answer is false. What
 * the author has entered belongs into a `KeptValue`.
 */
export function keepStored(key: string, value: unknown): boolean {
  try {
    localStorage.setItem(key, JSON.stringify(value));
    return true;
  } catch {
    return false;
  }
}

export function forgetStored(key: string): void {
  try {
    localStorage.removeItem(key);
  } catch {
    // Without a storage there is nothing to forget.
  }
}
