const MARGIN_PX = 4;

/** Where something of `size` starts so that all of it is in the window, as near to `start` as can be. */
export const keepInside = (start: number, size: number, windowSize: number) =>
  Math.max(MARGIN_PX, Math.min(start, windowSize - size - MARGIN_PX));
