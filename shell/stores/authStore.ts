import { existsSync, readFileSync, rmSync } from "node:fs";
import { safeStorage } from "electron";
import { decryptWithKeyFile, encryptWithKeyFile } from "./keyFile";
import { replaceFile } from "./replaceFile";
import { TOKEN_FILE } from "./storePaths";

/** A token that could not be stored safely. It lasts until the shell quits. */
let heldToken: string | null = null;

/**
 * The session token, encrypted by the operating system, or by us where that has no keychain. It is
 * never written in the clear.
 */
export const authStore = {
  getToken(): string | null {
    if (heldToken !== null) return heldToken;
    if (!existsSync(TOKEN_FILE)) return null;
    try {
      return decrypt(readFileSync(TOKEN_FILE));
    } catch {
      return null;
    }
  },

  setToken(token: string): void {
    // Held first: when the writing fails, the author still stays signed in until the shell quits.
    heldToken = token;
    try {
      const encrypted = safeStorage.isEncryptionAvailable()
        ? safeStorage.encryptString(token)
        : encryptWithKeyFile(token);
      replaceFile(TOKEN_FILE, encrypted);
      heldToken = null;
    } catch (error) {
      console.error("[authStore] Failed to save token:", error);
    }
  },

  clearToken(): void {
    heldToken = null;
    try {
      rmSync(TOKEN_FILE, { force: true });
    } catch (error) {
      console.error("[authStore] Failed to clear token:", error);
    }
  },
};

/** The keychain may have come or gone since, and a file of an earlier time can be a plain text. */
function decrypt(stored: Buffer): string {
  try {
    return decryptWithKeyFile(stored);
  } catch {
    return safeStorage.isEncryptionAvailable()
      ? safeStorage.decryptString(stored)
      : new TextDecoder("utf-8", { fatal: true }).decode(stored);
  }
}
