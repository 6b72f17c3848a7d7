/**
 * The manuscript has formatting of its own, so the marks of another would only be letters in it. Those that
 * the passage has too are the author's.
 */
export const withoutMarkup = (text: string, passage: string): string =>
  MARKUP.filter(([mark]) => !passage.match(mark))
    .reduce((plain, [mark, content]) => replaceNested(plain, mark, content), text)
    .trim();

/** Each with what stays of it. Asterisks alone may part two scenes, or hide the letters of a curse. */
const MARKUP: readonly [mark: RegExp, content: string][] = [
  [emphasis("\\*"), "$2"],
  [emphasis("_"), "$2"],
  [/^#{1,6} +(?=\S)/gm, ""],
  [/(?<!\s)\s*(?:<(?:br|\/p|\/div|\/h[1-6]|\/blockquote)\b[^<>]*>\s*)+/gi, "\n\n"],
  [/<\/?(?:em|i|strong|b|u|s|small|sub|sup|mark|span|font|p|div|h[1-6]|blockquote)\b[^<>]*>/gi, ""],
];

/** From one to three signs on both sides of words, the innermost first. Within a word they are its own. */
function emphasis(sign: string): RegExp {
  const letter = "[\\p{L}\\p{N}]";
  const words = `(?!\\s)([^${sign}\\n]*[^${sign}\\s])`;
  return new RegExp(
    `(?<!${letter}${sign}{0,2})(${sign}{1,3})${words}\\1(?!${sign}{0,2}${letter})`,
    "gu",
  );
}

/** One emphasis may hold another, and that a third. */
const replaceNested = (text: string, mark: RegExp, content: string): string =>
  text.replace(mark, content).replace(mark, content).replace(mark, content);
