import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { PRIVATE_FOLDER } from "./userData";

const CIPHER = "aes-256-gcm";
const IV_BYTES = 12;
const TAG_BYTES = 16;

/**
 * Encrypts with a key that only this user can read. That is what keeps a copied token file useless
 * where the system's keyring is out of reach.
 */
export const safeStorage = {
  isEncryptionAvailable: () => true,

  encryptString(text: string): Buffer {
    const iv = randomBytes(IV_BYTES);
    const cipher = createCipheriv(CIPHER, readKey(), iv);
    const encrypted = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
    return Buffer.concat([iv, cipher.getAuthTag(), encrypted]);
  },

  decryptString(stored: Buffer): string {
    const decipher = createDecipheriv(CIPHER, readKey(), stored.subarray(0, IV_BYTES));
    decipher.setAuthTag(stored.subarray(IV_BYTES, IV_BYTES + TAG_BYTES));
    const encrypted = stored.subarray(IV_BYTES + TAG_BYTES);
    return decipher.update(encrypted, undefined, "utf8") + decipher.final("utf8");
  },
};

function readKey(): Buffer {
  const file = join(PRIVATE_FOLDER, "key");
  if (!existsSync(file)) writeFileSync(file, randomBytes(32), { mode: 0o600, flag: "wx" });
  return readFileSync(file);
}
