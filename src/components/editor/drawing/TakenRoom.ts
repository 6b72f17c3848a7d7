/** A place on the screen, in pixels around its middle. */
export interface ScreenBox {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Remembers where something can be read, so that nothing is drawn over it. */
export class TakenRoom {
  private readonly taken: ScreenBox[];

  constructor(taken: Iterable<ScreenBox> = []) {
    this.taken = [...taken];
  }

  /** Takes all of these places, or none when one of them is not free. */
  take(...places: readonly ScreenBox[]): boolean {
    if (places.some((place) => this.taken.some((other) => overlap(place, other)))) return false;
    this.taken.push(...places);
    return true;
  }
}

const overlap = (a: ScreenBox, b: ScreenBox) =>
  Math.abs(a.x - b.x) < (a.width + b.width) / 2 && Math.abs(a.y - b.y) < (a.height + b.height) / 2;
