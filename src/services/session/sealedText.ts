import { openDB } from "idb";

const MARK = "sealed:";
const ALGORITHM = "AES-GCM";
const IV_BYTES = 12;

/**
 * Encrypts a text for the page's key-value store, with a key that the browser uses but never shows.
 * Fails where the page may not encrypt, as on plain HTTP.
 */
export async function seal(text: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(IV_BYTES));
  const bytes = new TextEncoder().encode(text);
  const secret = await crypto.subtle.encrypt({ name: ALGORITHM, iv }, await loadKey(), bytes);
  return MARK + btoa(String.fromCharCode(...iv, ...new Uint8Array(secret)));
}

export const isSealed = (text: string) => text.startsWith(MARK);

export async function unseal(sealed: string): Promise<string> {
  const bytes = Uint8Array.from(atob(sealed.slice(MARK.length)), (char) => char.charCodeAt(0));
  const parameters = { name: ALGORITHM, iv: bytes.subarray(0, IV_BYTES) };
  const secret = bytes.subarray(IV_BYTES);
  return new TextDecoder().decode(await crypto.subtle.decrypt(parameters, await loadKey(), secret));
}

/** The page's own key, made when it is first needed. */
async function loadKey(): Promise<CryptoKey> {
  const made = await crypto.subtle.generateKey({ name: ALGORITHM, length: 256 }, false, [
    "encrypt",
    "decrypt",
  ]);
  const database = await openDB<{ keys: { key: string; value: CryptoKey } }>("QuilletKeys", 1, {
    upgrade: (created) => void created.createObjectStore("keys"),
  });
  try {
    // One transaction, so that two windows agree on a key.
    const { store, done } = database.transaction("keys", "readwrite");
    const kept = await store.get("token");
    if (!kept) await store.add(made, "token");
    await done;
    return kept ?? made;
  } finally {
    database.close();
  }
}
