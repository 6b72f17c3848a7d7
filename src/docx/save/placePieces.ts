import type { SourceStretch } from "../../model/source";

/** Something to write, and where what it was made of stands in the file. */
export type TextPiece = Readonly<{ text: string; place?: SourceStretch | undefined }>;

export type SourceContent = SourceStretch &
  Readonly<{
    /** What the pieces take the place of, in order; all other text stays. */
    replaced: readonly SourceStretch[];
    /** Behind these places, in order, new pieces stand rather than before them. */
    ends?: readonly number[];
  }>;

/**
 * The stretch of `source` with `pieces` in it. A piece with a place stands there, one without behind
 * the piece before it. Pieces that changed places lose them, as few as possible.
 */
export function placePieces(
  source: string,
  { start, end, replaced, ends = [] }: SourceContent,
  pieces: readonly TextPiece[],
): string[] {
  const written: string[] = [];
  let at = start;
  let nextReplaced = 0;
  let nextEnd = 0;
  let waiting: string[] = [];

  const copyUpTo = (to: number) => {
    for (; ; nextReplaced++) {
      const stretch = replaced[nextReplaced];
      if (!stretch || stretch.start >= to) break;
      if (at < stretch.start) written.push(source.slice(at, stretch.start));
      at = Math.max(at, stretch.end);
    }
    if (at < to) written.push(source.slice(at, to));
    at = Math.max(at, to);
  };
  const writeUpTo = (to: number) => {
    for (; (ends[nextEnd] ?? Number.POSITIVE_INFINITY) <= to; nextEnd++) {
      if (waiting.length > 0) copyUpTo(ends[nextEnd] ?? to);
    }
    for (const text of waiting) written.push(text);
    waiting = [];
    copyUpTo(to);
  };

  // What comes from elsewhere, such as another row, has no place here.
  const isHere = ({ place }: TextPiece) => place && start <= place.start && place.end <= end;
  const places = placesInFileOrder(pieces.filter(isHere));
  for (const piece of pieces) {
    const place = places.get(piece);
    if (place) {
      writeUpTo(place.start);
      written.push(piece.text);
      at = place.end;
    } else waiting.push(piece.text);
  }
  writeUpTo(end);
  return written;
}

/** The most pieces that can keep their places when each must stand behind the one before. */
function placesInFileOrder(pieces: readonly TextPiece[]): ReadonlyMap<TextPiece, SourceStretch> {
  type Chain = Readonly<{ piece: TextPiece; place: SourceStretch; before: Chain | undefined }>;
  // chains[n] is the chain of n + 1 places that ends earliest in the file.
  const chains: Chain[] = [];
  for (const piece of pieces) {
    const { place } = piece;
    if (!place) continue;
    const length = chains.findLastIndex((chain) => chain.place.start < place.start) + 1;
    // Of several pieces with one place the first has it.
    if (chains[length]?.place.start === place.start) continue;
    chains[length] = { piece, place, before: chains[length - 1] };
  }
  const places = new Map<TextPiece, SourceStretch>();
  for (let chain = chains.at(-1); chain; chain = chain.before) places.set(chain.piece, chain.place);
  return places;
}
