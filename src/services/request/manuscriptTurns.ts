const lastTurns = new Map<string, Promise<void>>();

/**
 * Lets all that reads or replaces the manuscript of one book on the service happen one after the other:
 * a slow older draft never lands behind a newer one, and a book opened again shows its latest text.
 */
export function inTurn<Result>(bookId: string, work: () => Promise<Result>): Promise<Result> {
  const result = (lastTurns.get(bookId) ?? Promise.resolve()).then(work);
  const turn = result.then(
    () => {},
    () => {},
  );
  lastTurns.set(bookId, turn);
  turn.then(() => {
    if (lastTurns.get(bookId) === turn) lastTurns.delete(bookId);
  });
  return result;
}

/** Ends with the turns that there are now; null when there is none. */
export const turnsUnderWay = (): Promise<unknown> | null =>
  lastTurns.size > 0 ? Promise.all(lastTurns.values()) : null;
