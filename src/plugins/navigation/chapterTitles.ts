/**
 * Judges by wording alone whether a paragraph opens like a chapter title; one matching pattern is
 * enough, so their order does not matter.
 */
const NUMBER_WORD_PATTERN =
  "(?:zero|one|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|thirteen|fourteen|fifteen" +
  "|sixteen|seventeen|eighteen|nineteen" +
  "|(?:twenty|thirty|forty|fifty|sixty|seventy|eighty|ninety)" +
  "(?:[- ](?:one|two|three|four|five|six|seven|eight|nine))?)";

/**
 * Without the g flag the shared patterns keep no position between calls. "Part twenty-one" passes,
 * "Part of it" fails: a number must follow the word.
 */
const CHAPTER_PATTERNS = [
  /^chapter\b/i,
  new RegExp(
    "^(?:part|book|act|adventure|scene|episode|story|tale|interlude|section|stave)" +
      `\\s+(?:[ivxlcdm]+|\\d+|${NUMBER_WORD_PATTERN})\\b`,
    "i",
  ),
  // "3. The Storm"
  /^\d+[.:-]\s+[A-Z]/,
  // "XIV The Storm"
  /^(?:XL|L?X{0,3})(?:IX|IV|V?I{0,3})[.:]?\s+[A-Z]/,
  /^(?:prologue|epilogue|introduction|preface|foreword|afterword|author'?s?\s*note)(?:\s*[:–—.-].*)?$/i,
];

/** Whether a paragraph reads like the title of a chapter. */
export const isChapterLike = (text: string): boolean =>
  CHAPTER_PATTERNS.some((pattern) => pattern.test(text));
