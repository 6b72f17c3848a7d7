/** What is to stand in a text from `start` up to `end`. */
export type Replacement = Readonly<{ start: number; end: number; xml: string }>;

/** The text with all replacements, of which no two overlap. Those at one place stay in their order. */
export function replaceStretches(text: string, replacements: readonly Replacement[]): string {
  if (replacements.length === 0) return text;
  const written: string[] = [];
  let at = 0;
  for (const { start, end, xml } of replacements.toSorted((a, b) => a.start - b.start)) {
    written.push(text.slice(at, start), xml);
    at = end;
  }
  return written.join("") + text.slice(at);
}
