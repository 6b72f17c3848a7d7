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
const BUCKETS = 2 ** 22;

/** The phrases that a reader may notice for the second time, the most striking ones first. */
export async function findRepeatedPhrases(
  paragraphs: readonly ManuscriptParagraph[],
  takeTurns: TakeTurns,
): Promise<RepeatedPhrase[]> {
  const numbers = new Map<string, number>();
  const uses: number[] = [];
  let wordCount = 0;
  for (const { text } of paragraphs) {
    await takeTurns();
    for (const word of readWords(text)) {
      const key = keyOf(word);
      const number = numbers.get(key) ?? numbers.size;
      numbers.set(key, number);
      uses[number] = (uses[number] ?? 0) + 1;
      wordCount++;
    }
  }
  const byUse = [...uses.keys()].toSorted((a, b) => uses[b]! - uses[a]!);
  const plain = new Set(byUse.slice(0, Math.min(MOST_PLAIN_WORDS, uses.length / 20)));
  const least = Math.max(3, Math.round(wordCount / 30_000));

  // Millions of phrases occur once. Counting them roughly first spares keeping them all.
  const rough = new Uint16Array(BUCKETS);
  for (const { text } of paragraphs) {
    await takeTurns();
    for (const { bucket } of phrasesIn(readWords(text), numbers, plain)) {
      if (rough[bucket]! < 0xffff) rough[bucket]!++;
    }
  }
  const phrases = new Map<string, RepeatedPhrase>();
  for (const { text } of paragraphs) {
    await takeTurns();
    for (const { bucket, words } of phrasesIn(readWords(text), numbers, plain)) {
      if (rough[bucket]! < least) continue;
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

interface Phrase {
  words: readonly Word[];
  bucket: number;
}

/** Runs of words without a sign between them, of which the last and another one say something. */
function* phrasesIn(
  words: readonly Word[],
  numbers: ReadonlyMap<string, number>,
  plain: ReadonlySet<number>,
): Generator<Phrase> {
  const ids = words.map((word) => numbers.get(keyOf(word))!);
  for (let start = 0; start < words.length; start++) {
    let hash = 0;
    let telling = 0;
    for (let end = start; end < words.length && end - start < SIZES[0]!; end++) {
      if (end > start && words[end]!.gap !== " ") break;
      hash = Math.imul(hash ^ ids[end]!, 0x9e3779b1) ^ (hash >>> 15);
      if (plain.has(ids[end]!)) continue;
      telling++;
      const size = end - start + 1;
      if (telling > 1 && SIZES.includes(size)) {
        yield { words: words.slice(start, end + 1), bucket: (hash >>> 0) % BUCKETS };
      }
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
