import { existsSync, readFileSync, rmSync } from "node:fs";
import { safeStorage } from "electron";
import { replaceFile } from "./replaceFile";
import { TOKEN_FILE } from "./storePaths";

/** A token that could not be stored safely. It lasts until the shell quits. */
let heldToken: string | null = null;

/** The session token, encrypted by the operating system. It is never written in the clear. */
export const authStore = {
  getToken(): string | null {
    if (heldToken !== null) return heldToken;
    if (!existsSync(TOKEN_FILE)) return null;
    try {
      const stored = readFileSync(TOKEN_FILE);
      return safeStorage.isEncryptionAvailable()
        ? safeStorage.decryptString(stored)
        : stored.toString("utf8");
    } catch {
      return null;
    }
  },

  setToken(token: string): void {
    // Held first: when the writing fails, the author still stays signed in until the shell quits.
    heldToken = token;
    try {
      if (!safeStorage.isEncryptionAvailable()) return;
      replaceFile(TOKEN_FILE, safeStorage.encryptString(token));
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
