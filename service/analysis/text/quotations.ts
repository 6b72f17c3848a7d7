/** A stretch of a paragraph, in characters. */
interface Quotation {
  start: number;
  end: number;
}

// A speech that goes on in the next paragraph has no closing mark. After ‘ an apostrophe closes only
// where no letter follows it.
const QUOTED =
  /“[^”]*(?:”|$)|„[^“”]*(?:[“”]|$)|«[^»]*(?:»|$)|»[^«»]*«|「[^」]*(?:」|$)|"[^"]*(?:"|$)|‘.*?(?:’(?!\p{L})|$)/gmu;
// —No —said she—. Yes.
const AFTER_DASH = /^\s*[—–-]\s?|\s[—–](?=\p{L})|[—–](?=[\s.,;:!?]|$)/gu;

/** What is spoken in a paragraph. */
export function quotationsIn(text: string): Quotation[] {
  if (/^\s*([—–]|-\s)/.test(text)) return spokenBetweenDashes(text);
  return [...text.matchAll(QUOTED)].map(({ index, 0: quoted }) => ({
    start: index,
    end: index + quoted.length,
  }));
}

/** The speech begins at the first dash, the next one ends it, and so on. */
function spokenBetweenDashes(text: string): Quotation[] {
  const dashes = [...text.matchAll(AFTER_DASH)].map(({ index }) => index);
  return dashes.flatMap((start, index) =>
    index % 2 === 0 ? { start, end: dashes[index + 1] ?? text.length } : [],
  );
}
