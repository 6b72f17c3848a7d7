import { isRecord } from "../../../model/isRecord";
import { Listeners } from "../../../model/Listeners";
import { logger } from "../../../services/logger";
import { readStored } from "../../../services/pageStorage";
import {
  type AiHelperPrefs,
  DEFAULT_AI_HELPER_PREFS,
} from "../../../services/records/aiHelperPrefs";

/** In the page's own storage, as JSON. */
const PREFS_KEY = "quillet.aiHelper";

/** Those of the signed-in author. */
let serverPrefs: Partial<AiHelperPrefs> | null = null;
/** What was chosen since the page was loaded: it wins over all else. */
let sessionOverrides: Partial<AiHelperPrefs> = {};
let prefVersion = 0;
const listeners = new Listeners();

/** Holds the preferences of the moment. */
export const aiHelperRuntime = { prefs: loadAiHelperPrefs() };

/** The same record until the next change. */
export const getAiHelperPrefs = (): AiHelperPrefs => aiHelperRuntime.prefs;

/** Counts the changes. */
export const getAiHelperPrefsVersion = (): number => prefVersion;

/** Gives back the function that ends it. */
export const subscribeAiHelperPrefs = listeners.add;

export function saveAiHelperPrefs(patch: Partial<AiHelperPrefs>): void {
  sessionOverrides = { ...sessionOverrides, ...patch };
  try {
    localStorage.setItem(PREFS_KEY, JSON.stringify(loadAiHelperPrefs()));
  } catch (error) {
    logger.warn("Failed to persist AI helper prefs", { error: String(error) });
  }
  notifyPrefs();
}

/** Takes over what the service keeps for the signed-in author; nothing when nobody is. */
export function syncAiHelperPrefsFromUser(prefs?: Partial<AiHelperPrefs> | null): void {
  serverPrefs = prefs ?? null;
  notifyPrefs();
}

/** Later ones win, field by field. */
export function loadAiHelperPrefs(): AiHelperPrefs {
  return { ...DEFAULT_AI_HELPER_PREFS, ...readLocalPrefs(), ...serverPrefs, ...sessionOverrides };
}

function readLocalPrefs(): Partial<AiHelperPrefs> {
  const stored = readStored(PREFS_KEY);
  return isRecord(stored) ? stored : {};
}

function notifyPrefs(): void {
  prefVersion++;
  aiHelperRuntime.prefs = loadAiHelperPrefs();
  listeners.tell();
}
