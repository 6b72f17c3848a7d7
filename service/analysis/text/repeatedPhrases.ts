import type { TakeTurns } from "../takeTurns";
import type { ManuscriptParagraph } from "./readManuscript";
import { readWords, type Word } from "./words";

interface RepeatedPhrase {
  phrase: string;
  count: number;
  /** The text around the first place. */
  context: string;
}

const SIZES = [5, 4, 3];
const MOST_PHRASES = 60;
const CONTEXT_LETTERS = 60;
/** Words as frequent as "the" and "was" make no phrase: one in twenty, and never more than these. */
const MOST_PLAIN_WORDS = 150;

/**
 * The phrases around any of the names that a reader may notice for the second time, the most striking ones
 * first: "Anna shook her head".
 */
export async function findRepeatedPhrases(
  paragraphs: readonly ManuscriptParagraph[],
  names: readonly string[],
  takeTurns: TakeTurns,
): Promise<RepeatedPhrase[]> {
  const uses = new Map<string, number>();
  let wordCount = 0;
  for (const { text } of paragraphs) {
    await takeTurns();
    for (const word of readWords(text)) {
      uses.set(keyOf(word), (uses.get(keyOf(word)) ?? 0) + 1);
      wordCount++;
    }
  }
  const byUse = [...uses.keys()].toSorted((a, b) => uses.get(b)! - uses.get(a)!);
  const plain = new Set(byUse.slice(0, Math.min(MOST_PLAIN_WORDS, uses.size / 20)));
  const least = Math.max(3, Math.round(wordCount / 30_000));

  // "Mr" and "Lady" are no names.
  const lastNames = new Set(names.map((name) => readWords(name).at(-1)?.text));
  const phrases = new Map<string, RepeatedPhrase>();
  for (const { text } of paragraphs) {
    await takeTurns();
    for (const words of phrasesIn(readWords(text), lastNames, plain)) {
      const key = words.map(keyOf).join(" ");
      const known = phrases.get(key);
      if (known) known.count++;
      else {
        const phrase = words.map((word) => word.text).join(" ");
        phrases.set(key, { phrase, count: 1, context: contextOf(text, words) });
      }
    }
  }
  return mostStriking([...phrases.values()].filter(({ count }) => count >= least));
}

const keyOf = ({ text }: Word): string => text.toLowerCase();

/** Runs of words without a sign between them, of which the last and another one say something. */
function* phrasesIn(
  words: readonly Word[],
  lastNames: ReadonlySet<string | undefined>,
  plain: ReadonlySet<string>,
): Generator<readonly Word[]> {
  for (let start = 0; start < words.length; start++) {
    let telling = 0;
    let hasName = false;
    for (let end = start; end < words.length && end - start < SIZES[0]!; end++) {
      if (end > start && words[end]!.gap !== " ") break;
      const isName = lastNames.has(words[end]!.text);
      hasName ||= isName;
      if (!isName && plain.has(keyOf(words[end]!))) continue;
      telling++;
      const size = end - start + 1;
      if (hasName && telling > 1 && SIZES.includes(size)) yield words.slice(start, end + 1);
    }
  }
}

function contextOf(text: string, words: readonly Word[]): string {
  const from = Math.max(0, words[0]!.start - CONTEXT_LETTERS);
  const to = words.at(-1)!.start + CONTEXT_LETTERS;
  // Cut between words.
  const start = from === 0 ? 0 : text.indexOf(" ", from) + 1;
  const end = to >= text.length ? text.length : text.lastIndexOf(" ", to);
  return text.slice(start, end).trim();
}

function mostStriking(phrases: readonly RepeatedPhrase[]): RepeatedPhrase[] {
  const weight = ({ phrase, count }: RepeatedPhrase) => count * phrase.split(" ").length;
  const chosen: RepeatedPhrase[] = [];
  for (const phrase of phrases.toSorted((a, b) => weight(b) - weight(a))) {
    if (chosen.length === MOST_PHRASES) break;
    // "his head slowly" says nothing new beside "shook his head".
    if (!chosen.some((other) => isAlike(other.phrase, phrase.phrase))) chosen.push(phrase);
  }
  return chosen.toSorted((a, b) => b.count - a.count);
}

function isAlike(a: string, b: string): boolean {
  const others = new Set(a.toLowerCase().split(" "));
  const words = b.toLowerCase().split(" ");
  const shared = words.filter((word) => others.has(word));
  return shared.length >= Math.min(others.size, words.length) - 1;
}
