import { appendFileSync } from "node:fs";
import { join } from "node:path";
import { appSettingsStore } from "../stores/appSettingsStore";

/** Appends to the file of the day (UTC), while the author has logging switched on. */
export function writeLogLine(line: string): void {
  const { loggingEnabled, logsFolder } = appSettingsStore.getSettings();
  if (!loggingEnabled || !logsFolder) return;
  const day = new Date().toISOString().slice(0, 10);
  try {
    appendFileSync(join(logsFolder, `quilldesk-${day}.log`), `${line}\n`);
  } catch (error) {
    console.error("[log] Failed to write log entry:", error);
  }
}
