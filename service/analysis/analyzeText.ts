/*
 * Turns the bytes of a manuscript into names, figures and results by counting alone. The text is
 * read once, and its paragraphs then pass through the search for names, the search for repeated
 * phrases and the measuring of rhythm, in the order of STEPS. The names come before the phrases
 * because the forms of the people are handed on to that search. Progress is reported through
 * onStep, and a text without words ends the work with a Refusal.
 */
import { countWords } from "../../src/model/countWords";
import { findChapters } from "../../src/model/findChapters";
import { sum } from "../../src/model/sum";
import type { BookRecord } from "../../src/services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../src/services/records/manuscriptAnalysis";
import { Refusal } from "../Refusal";
import { type FoundName, findNames } from "./names/findNames";
import { findGivenNames, type LocatedName, locateName } from "./names/locateNames";
import type { TakeTurns } from "./takeTurns";
import { measureRhythm, type Rhythm } from "./text/measureRhythm";
import { type ManuscriptParagraph, readManuscript } from "./text/readManuscript";
import { findRepeatedPhrases } from "./text/repeatedPhrases";

/** All that counting tells about a manuscript. */
export interface TextAnalysis {
  names: LocatedName[];
  figures: Required<Pick<BookRecord, "pageCount" | "analysisResult">> &
    Pick<BookRecord, "chapterCount">;
  results: ManuscriptAnalysis;
}

/** What the author reads while the analysis runs, in the order of the work. */
export const STEPS = [
  "Reading the manuscript…",
  "Looking for people and places…",
  "Listening for repeated phrases…",
  "Measuring pace and tension…",
] as const;

// Rare names are kept up to these numbers.
const MOST_PEOPLE = 60;
/**
 * Applies to places separately, so that many people can't crowd them out.
 */
const MOST_PLACES = 30;
/** Who is named so often belongs to the story, and a long one has many. */
const OFTEN_NAMED = 20;

export interface Work {
  takeTurns: TakeTurns;
  /** Gets the index of the step that begins, and how many pages there are as soon as they are counted. */
  onStep: (step: number, pageCount?: number) => void;
}

/** `givenNames` are looked for whether they look like names or not. */
export async function analyzeText(
  docx: Uint8Array<ArrayBuffer>,
  givenNames: readonly string[],
  { takeTurns, onStep }: Work,
): Promise<TextAnalysis> {
  onStep(0);
  const manuscript = await readManuscript(docx, takeTurns);
  const { paragraphs, pageCount } = manuscript;
  const wordCount = sum(paragraphs.map(({ text }) => countWords(text)));
  // Has to come before the rhythm is described, where percentages are divided by the number of
  // words.
  if (wordCount === 0) throw new Refusal(400, "The manuscript has no text yet.");
  // The page count is repeated with each later step, because AnalysisRuns overwrites what it had.
  // From it and the step it derives the pages done: of 200 pages, 50 at step 1.
  onStep(1, pageCount);
  const found = await findNames(paragraphs, takeTurns);
  const main = [
    ...listMain(found, "Character", MOST_PEOPLE),
    ...listMain(found, "Location", MOST_PLACES),
  ];
  const isFound = (name: string) => main.some(({ forms }) => forms.includes(name));
  // Compared with the names that were kept, not with all that were found. One of the author's
  // names that was cut off as too rare is therefore looked for again.
  const missing = givenNames.filter((name) => !isFound(name));
  const names = [...main, ...(await findGivenNames(missing, manuscript, takeTurns))];
  const people = names.filter(({ type }) => type === "Character");
  onStep(2, pageCount);
  const repetitivePhrases = await findRepeatedPhrases(
    paragraphs,
    people.flatMap(({ forms }) => forms),
    takeTurns,
  );
  onStep(3, pageCount);
  const chapterCount = paragraphs.filter(({ chapterTitle }) => chapterTitle).length;
  const division = findChapters(
    paragraphs.map(({ chapterTitle, isHeading, text }) => ({
      chapterTitle,
      isBody: !isHeading && text.trim() !== "",
    })),
  );
  // A single chapter gives nothing to compare, so with fewer than two the book is divided into
  // equal shares instead.
  const { titles, chapterOf } = division.titles.length > 1 ? division : {};
  const shareCount = titles?.length ?? countShares(wordCount);
  const rhythm = await measureRhythm(paragraphs, { shareCount, chapterOf }, takeTurns);

  const avgWordsPerPage = Math.round(wordCount / pageCount);
  // Without chapters the count is left out of both places rather than given as 0.
  const counted = chapterCount > 0 ? { chapterCount } : {};
  return {
    names: names.map((name) => locateName(name, manuscript)),
    figures: {
      pageCount,
      analysisResult: { wordCount, pageCount, avgWordsPerPage, ...counted },
      ...counted,
    },
    results: {
      ...describeRhythm(rhythm, titles),
      ...(names.length === 0 && { noNames: explainNoNames(paragraphs) }),
      ...(repetitivePhrases.length > 0 ? { repetitionAnalysis: { repetitivePhrases } } : {}),
    },
  };
}

/** `found` begins with the most frequent names. */
const listMain = (found: readonly FoundName[], type: FoundName["type"], most: number) =>
  found
    .filter((name) => name.type === type)
    .filter(({ mentions }, index) => index < most || mentions.length >= OFTEN_NAMED);

function explainNoNames(paragraphs: readonly ManuscriptParagraph[]): string {
  // A match without hits is null, which counts as 0.
  const count = (letter: RegExp) =>
    sum(paragraphs.map(({ text }) => text.match(letter)?.length ?? 0));
  // Letters without case, as in Chinese, are \p{Lo}, and small letters are \p{Ll}. Whichever kind
  // prevails decides the reason.
  return count(/\p{Lo}/gu) > count(/\p{Ll}/gu)
    ? "Names are found by their capitals, and this script has none."
    : "The analysis has found nobody who is named three times.";
}

const WORDS_IN_SHARE = 400;

/**
 * Between 2 and 20 shares: 300 words give 2, 1,000 give 3, and 10,000 would give 25 but stop at
 * 20.
 */
const countShares = (wordCount: number): number =>
  Math.min(20, Math.max(2, Math.round(wordCount / WORDS_IN_SHARE)));

/** `titles` are those of the chapters; without them the points stand for equal shares. */
function describeRhythm({ pacing, tension, wordCounts }: Rhythm, titles?: readonly string[]) {
  const wordsBefore = (index: number) => sum(wordCounts.slice(0, index));
  // The middle of a share, as a percentage of all words. With shares of 100, 300 and 100 words,
  // the second lies at (100 + 150) / 500, which is 50 %.
  const percent = (index: number) =>
    Math.round(
      ((wordsBefore(index) + wordCounts[index]! / 2) / wordsBefore(wordCounts.length)) * 100,
    );
  // Of several equal peaks the first is told, and likewise of the lowest points.
  const highest = percent(tension.indexOf(Math.max(...tension)));
  const lowest = percent(tension.indexOf(Math.min(...tension)));
  const placeOf = (index: number) => ({
    chapter: index + 1,
    ...(titles && { title: titles[index] }),
  });
  return {
    pacingAnalysis: {
      points: pacing.map((pacingScore, index) => ({ ...placeOf(index), pacingScore })),
    },
    tensionConflictAnalysis: {
      tensionData: tension.map((value, index) => ({ ...placeOf(index), tension: value })),
      summary: `Words of conflict are densest ${highest} % into the book and rarest ${lowest} % into it.`,
    },
  };
}
