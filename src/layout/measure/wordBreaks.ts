/**
 * The places where a line of the text may end, ascending. `following` is what comes behind the text
 * in its paragraph: it can belong to the last word.
 */
export function findWordBreaks(text: string, following = ""): number[] {
  const breaks: number[] = [];
  // Runs for every character of the book: only those beside a sign are looked at.
  let isBehindLetter = isLatinLetter(text.charCodeAt(0));
  for (let index = 1; index <= text.length; index++) {
    const code = index < text.length ? text.charCodeAt(index) : following.charCodeAt(0);
    const isLetter = isLatinLetter(code);
    if (!(isLetter && isBehindLetter) && canEndAt(text, index, following)) breaks.push(index);
    isBehindLetter = isLetter;
  }
  return breaks;
}

function canEndAt(text: string, index: number, following: string): boolean {
  const previous = text.charCodeAt(index - 1);
  if (previous === SPACE || previous === TAB) return true;
  if (text.charCodeAt(index) === SPACE) return false;
  const next = text[index] ?? following[0] ?? "";
  return canEndBetween(text[index - 1] ?? "", next);
}

const SPACE = 0x20;
const TAB = 0x09;

const isLatinLetter = (code: number) =>
  (code >= 0x61 && code <= 0x7a) || (code >= 0x41 && code <= 0x5a);

const LONG_DASH = "\u2014";
/** Hyphens, dashes and the like, and the wide and the invisible spaces; as in print, no slash. */
const ENDS_WORD = /[-\\|!?\u00ad\u2000-\u2006\u2008-\u200b\u2010\u2012-\u2014\u2026]/;
/** Chinese characters and Japanese syllables: each is a word to itself. */
const IDEOGRAPH = /[\u2e80-\u2fdf\u3001-\u30ff\u3400-\u9fff\uf900-\ufaff\uff01-\uff60]/;
const STAYS_WITH_PREVIOUS =
  /[\s\-/\\|!?.,:;%)\]}'"\u00a0»‐-‟…›、。々〉》」』】〕ぁぃぅぇぉっゃゅょァィゥェォッャュョー・！），．：；？］｝]/;
const STAYS_WITH_NEXT = /[\s([{'"\u00a0«“”‘’‹〈《「『【〔（［｛]/;

function canEndBetween(previous: string, next: string): boolean {
  if (STAYS_WITH_NEXT.test(previous)) return false;
  if (next === LONG_DASH) return previous !== LONG_DASH;
  if (STAYS_WITH_PREVIOUS.test(next)) return false;
  if (IDEOGRAPH.test(previous) || IDEOGRAPH.test(next)) return true;
  return ENDS_WORD.test(previous);
}
