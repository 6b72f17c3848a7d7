import type { Force } from "d3-force";
import type { MapNote } from "./mapNote";
import { NODE_HEIGHT, NODE_WIDTH } from "./noteSize";

/** What stays free between two notes, for the line that joins them. */
const GAP = 36;

/** A force that pushes notes off one another, along the shorter way out. Pinned notes stay. */
export function keepApart(): Force<MapNote, undefined> {
  let notes: MapNote[] = [];
  // Runs with every step of the layout: in the order of x only near neighbours are compared.
  const push = () => {
    notes.sort((a, b) => a.x - b.x);
    const widest = notes.reduce((width, note) => Math.max(width, note.scale), 1) * NODE_WIDTH + GAP;
    for (let at = 0; at < notes.length; at++) {
      const note = notes[at]!;
      for (let next = at + 1; next < notes.length; next++) {
        const other = notes[next]!;
        if (other.x - note.x > widest) break;
        part(note, other);
      }
    }
  };
  return Object.assign(push, {
    initialize: (all: MapNote[]) => {
      notes = [...all];
    },
  });
}

/** `right` is not left of `left`. */
function part(left: MapNote, right: MapNote): void {
  const scale = (left.scale + right.scale) / 2;
  const dx = right.x - left.x;
  const dy = right.y - left.y;
  const overlapX = NODE_WIDTH * scale + GAP - dx;
  const overlapY = NODE_HEIGHT * scale + GAP - Math.abs(dy);
  if (overlapX <= 0 || overlapY <= 0) return;
  const isLeftFree = left.fx == null;
  const isRightFree = right.fx == null;
  const share = isLeftFree && isRightFree ? 0.5 : 1;
  const [x, y] = overlapX < overlapY ? [overlapX, 0] : [0, dy < 0 ? -overlapY : overlapY];
  if (isLeftFree) {
    left.x -= x * share;
    left.y -= y * share;
  }
  if (isRightFree) {
    right.x += x * share;
    right.y += y * share;
  }
}
