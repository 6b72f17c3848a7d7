import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { KEY_FILE } from "./storePaths";

// Where the system has no keychain, or it is out of reach, texts are encrypted with a key that only
// this user can read. That keeps a copied token file useless.

const CIPHER = "aes-256-gcm";
const IV_BYTES = 12;
const TAG_BYTES = 16;

export function encryptWithKeyFile(text: string): Buffer {
  const iv = randomBytes(IV_BYTES);
  const cipher = createCipheriv(CIPHER, readKey(), iv);
  const encrypted = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
  return Buffer.concat([iv, cipher.getAuthTag(), encrypted]);
}

/** Throws when it was encrypted in another way. */
export function decryptWithKeyFile(stored: Buffer): string {
  const decipher = createDecipheriv(CIPHER, readKey(), stored.subarray(0, IV_BYTES));
  decipher.setAuthTag(stored.subarray(IV_BYTES, IV_BYTES + TAG_BYTES));
  const encrypted = stored.subarray(IV_BYTES + TAG_BYTES);
  return decipher.update(encrypted, undefined, "utf8") + decipher.final("utf8");
}

function readKey(): Buffer {
  if (!existsSync(KEY_FILE)) {
    mkdirSync(dirname(KEY_FILE), { recursive: true, mode: 0o700 });
    writeFileSync(KEY_FILE, randomBytes(32), { mode: 0o600, flag: "wx" });
  }
  return readFileSync(KEY_FILE);
}
