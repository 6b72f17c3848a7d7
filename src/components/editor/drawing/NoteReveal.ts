const REVEAL_MS = 700;

/** Notes that come onto the map fade in; those that were there stay as they are. */
export class NoteReveal {
  private enteredAt = new Map<string, number>();

  /** The ids of all notes that are on the map from now on. */
  show(ids: Iterable<string>, now: number): void {
    const before = this.enteredAt;
    this.enteredAt = new Map();
    for (const id of ids) this.enteredAt.set(id, before.get(id) ?? now);
  }

  /** From 0 to 1. */
  progressOf(id: string, now: number): number {
    const share = Math.min(1, (now - (this.enteredAt.get(id) ?? -Infinity)) / REVEAL_MS);
    return 1 - (1 - share) ** 3;
  }
}
