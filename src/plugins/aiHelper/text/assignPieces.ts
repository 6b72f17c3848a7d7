import { sum } from "../../../model/sum";

/** New paragraphs up to the one that stands in place of the old one `line`. */
interface Path {
  line: number;
  /** The characters that new and old paragraphs share. */
  score: number;
  before: Path | null;
}

/**
 * Says what comes in the place of each old paragraph: the new ones that are most like it, parted by
 * line breaks, or nothing. Both keep their order.
 */
export function assignPieces(lines: readonly string[], pieces: readonly string[]): string[] {
  if (lines.length === pieces.length) return [...pieces];
  const oldWords = lines.map((text) => new Set(listWords(text)));
  let paths: readonly Path[] = lines.map((_, line) => ({ line, score: 0, before: null }));
  for (const piece of pieces) {
    const words = listWords(piece);
    let best = paths[0] ?? null;
    paths = paths.map((path, line) => {
      if (path.score > (best?.score ?? 0)) best = path;
      const score = (best?.score ?? 0) + countShared(words, oldWords[line]);
      return { line, score, before: best };
    });
  }
  const assigned = lines.map((): string[] => []);
  let path = paths.reduce((best, next) => (next.score >= best.score ? next : best));
  for (const piece of pieces.toReversed()) {
    assigned[path.line]?.unshift(piece);
    path = path.before ?? path;
  }
  return assigned.map((own) => own.join("\n"));
}

const listWords = (text: string): readonly string[] => text.match(/[\p{L}\p{N}]+/gu) ?? [];

const countShared = (words: readonly string[], others: ReadonlySet<string> | undefined) =>
  sum(words.map((word) => (others?.has(word) ? word.length : 0)));
