/*
 * Keeps a capped list of sign-ins in one JSON file, read afresh at each call and written whole at
 * each new sign-in.
 */
import type { LoginEvent } from "../../src/services/desktopBridge";
import { readJsonFile } from "./readJsonFile";
import { replaceFile } from "./replaceFile";
import { USAGE_FILE } from "./storePaths";

const MAX_LOGINS = 500;

/** The sign-ins on this machine, the newest first. */
export const usageStore = {
  getLogins(): LoginEvent[] {
    const { logins } = readJsonFile(USAGE_FILE);
    return Array.isArray(logins) ? logins : [];
  },

  /** Answers the new list. */
  recordLogin(email: string): LoginEvent[] {
    const event = { timestamp: Date.now(), email };
    // With 500 stored, the new one makes 501 and the cut drops the oldest.
    const logins = [event, ...usageStore.getLogins()].slice(0, MAX_LOGINS);
    try {
      replaceFile(USAGE_FILE, JSON.stringify({ logins }, null, 2));
    } catch (error) {
      console.error("[usageStore] Failed to save usage data:", error);
    }
    // Holds the new event even when writing failed.
    return logins;
  },
};
