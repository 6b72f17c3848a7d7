import { sum } from "../model/sum";

interface Place {
  left: number;
  top: number;
}

export interface Box extends Place {
  width: number;
  height: number;
}

const GAP_PX = 8;

/**
 * Where a window of this size covers least of what is there already: the nearest such place beside or below
 * it, within the `area`.
 */
export function findFreePlace(
  box: Box,
  taken: readonly Box[],
  area: Pick<Box, "width" | "height">,
): Place {
  const lefts = taken.flatMap(({ left, width }) => [
    left - GAP_PX - box.width,
    left + width + GAP_PX,
  ]);
  const tops = taken.map(({ top, height }) => top + height + GAP_PX);
  const places = [box.left, ...lefts].flatMap((left) =>
    [box.top, ...tops].map((top) => ({ ...box, left, top })),
  );
  const costOf = (place: Box) => {
    const covered = sum(taken.map((other) => measureOverlap(place, other)));
    // No distance outweighs a covered line of pixels.
    return covered * area.width + Math.hypot(place.left - box.left, place.top - box.top);
  };
  return places
    .filter((place) => isWithin(place, area))
    .reduce<Box>((best, place) => (costOf(place) < costOf(best) ? place : best), box);
}

const isWithin = ({ left, top, width, height }: Box, area: Pick<Box, "width" | "height">) =>
  left >= 0 && top >= 0 && left + width <= area.width && top + height <= area.height;

function measureOverlap(one: Box, other: Box): number {
  const width =
    Math.min(one.left + one.width, other.left + other.width) - Math.max(one.left, other.left);
  const height =
    Math.min(one.top + one.height, other.top + other.height) - Math.max(one.top, other.top);
  return Math.max(0, width) * Math.max(0, height);
}
