import { detectLocale, loadDictionaryFiles } from "./loadDictionaryFiles";
import {
  loadPersonalDictionary,
  personalDictionary,
  savePersonalDictionary,
} from "./personalDictionary";
import { SpellCheckWorkerLink } from "./SpellCheckWorkerLink";

/** Longer words would keep the checker busy for half a second, and are none. */
const MAX_SUGGESTED_LENGTH = 40;

/** Says which words are right. Until a dictionary is loaded, all of them are. */
class SpellCheckService {
  private readonly worker = new SpellCheckWorkerLink(() => {
    this.isInitialized = false;
  });
  private currentLocale = "en-US";
  private wantedLocale: string | null = null;
  private isInitialized = false;
  private initPromise: Promise<void> | null = null;
  private readonly sessionIgnored = new Set<string>();
  private storyNames = new Set<string>();

  isLoaded = () => this.isInitialized;

  /** Whether a dictionary has ever been asked for. */
  isInUse = () => this.wantedLocale !== null;

  getLocale = () => this.currentLocale;

  /** Loads the dictionary of a locale, or the one asked for last. */
  async load(locale = this.wantedLocale ?? detectLocale()): Promise<void> {
    this.wantedLocale = locale;
    if (this.isInitialized && locale === this.currentLocale) return;
    this.initPromise ??= this.initialize(locale).finally(() => {
      this.initPromise = null;
    });
    await this.initPromise;
  }

  async switchLocale(locale: string): Promise<void> {
    // Whoever else has waited here may have started the next one by now.
    while (this.initPromise) await this.initPromise.catch(() => {});
    this.isInitialized = false;
    await this.load(locale);
  }

  /** Says of each word whether it is right. */
  async checkBulk(words: readonly string[]): Promise<boolean[]> {
    const isKnown = (word: string) =>
      this.sessionIgnored.has(word) || this.storyNames.has(word.replace(/['’]s$/, ""));
    const asked = this.isInitialized ? words.filter((word) => !isKnown(word)) : [];
    if (asked.length === 0) return words.map(() => true);
    const answer = await this.worker.ask({
      type: "check",
      payload: { id: createRequestId(), words: asked },
    });
    if (answer.type !== "check-result") return words.map(() => true);
    const results = new Map(asked.map((word, index) => [word, answer.results[index]]));
    return words.map((word) => results.get(word) ?? true);
  }

  /** Eight at most, the likeliest first. */
  async suggest(word: string): Promise<string[]> {
    if (!this.isInitialized || word.length > MAX_SUGGESTED_LENGTH) return [];
    const answer = await this.worker.ask({
      type: "suggest",
      payload: { id: createRequestId(), word },
    });
    return answer.type === "suggest-result" ? answer.suggestions : [];
  }

  /** Until the page closes, and only as it is written here. */
  ignoreWord(word: string): void {
    this.sessionIgnored.add(word);
  }

  isSessionIgnored = (word: string) => this.sessionIgnored.has(word);

  /** Whom and what the open book is about: their names are right. Says whether they are others than before. */
  setStoryNames(names: readonly string[]): boolean {
    const words = new Set(names.flatMap((name) => name.split(/[\s-]+/)));
    const known = this.storyNames;
    const isSame = words.size === known.size && [...words].every((word) => known.has(word));
    this.storyNames = words;
    return !isSame;
  }

  getPersonalDictionary = loadPersonalDictionary;

  addToPersonalDictionary(word: string): void {
    this.worker.tell({ type: "add-personal", payload: { word } });
    personalDictionary.change((words) => (words.includes(word) ? words : [...words, word]));
  }

  removeFromPersonalDictionary(word: string): void {
    personalDictionary.change((words) => words.filter((other) => other !== word));
    this.worker.tell({ type: "remove-personal", payload: { word } });
  }

  clearPersonalDictionary(): void {
    const words = loadPersonalDictionary();
    savePersonalDictionary([]);
    if (words.length > 0) this.worker.tell({ type: "clear-personal", payload: { words } });
  }

  private async initialize(locale: string): Promise<void> {
    this.isInitialized = false;
    const [files] = await Promise.all([loadDictionaryFiles(locale), personalDictionary.load()]);
    const personalWords = loadPersonalDictionary();
    const answer = await this.worker.ask({
      type: "init",
      payload: { locale, ...files, personalWords },
    });
    if (answer.type === "failed") throw new Error(`Spell check worker error: ${answer.reason}`);
    this.currentLocale = locale;
    this.isInitialized = true;
  }
}

const createRequestId = () => Math.random().toString(36).slice(7);

export const spellCheckService = new SpellCheckService();
