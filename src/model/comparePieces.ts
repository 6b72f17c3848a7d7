/** A part of a list, from `from` up to `to`, and the pieces that stood there before: just one where `isSame`. */
export type ComparedPart<Piece> = Readonly<{
  from: number;
  to: number;
  pieces: readonly Piece[];
  isSame: boolean;
}>;

/**
 * Finds the pieces of a long list that are still there, and what stands between them now. `canStay` has a say
 * in that.
 */
export function comparePieces<Item, Piece extends Readonly<{ items: readonly Item[] }>>(
  pieces: readonly Piece[],
  now: readonly Item[],
  canStay = (_from: number, _to: number) => true,
): ComparedPart<Piece>[] {
  const parts: ComparedPart<Piece>[] = [];
  let at = 0;
  let changed: Piece[] = [];
  const addChanged = (to: number) => {
    if (changed.length > 0 || to > at) {
      parts.push({ from: at, to, pieces: changed, isSame: false });
    }
    changed = [];
    at = to;
  };
  for (const [index, piece] of pieces.entries()) {
    const { items } = piece;
    const [first] = items;
    const from = first === undefined || now[at] === first ? at : now.indexOf(first, at);
    const to = from + items.length;
    const isSame =
      first !== undefined &&
      from >= 0 &&
      // What was written beside a piece belongs to it.
      (from === at || changed.length > 0) &&
      now[to] === pieces[index + 1]?.items[0] &&
      items.every((item, offset) => item === now[from + offset]) &&
      canStay(from, to);
    if (isSame) {
      addChanged(from);
      parts.push({ from, to, pieces: [piece], isSame });
      at = to;
    } else changed.push(piece);
  }
  addChanged(now.length);
  return parts;
}
