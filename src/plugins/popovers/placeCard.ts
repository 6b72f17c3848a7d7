/** From the window's edges. */
const MARGIN_PX = 16;
/** From the word. */
const GAP_PX = 8;

/** Where a word stands in the window, over one line or several. */
export interface WordBox {
  left: number;
  top: number;
  bottom: number;
}

interface Size {
  width: number;
  height: number;
}

/** Below the word, or above it where there is no room below. `maxHeight` is all the room there is. */
export function placeCard(
  word: WordBox,
  card: Size,
  windowSize: Size = { width: innerWidth, height: innerHeight },
) {
  const left = Math.min(word.left, windowSize.width - card.width - MARGIN_PX);
  const below = word.bottom + GAP_PX;
  const roomBelow = windowSize.height - MARGIN_PX - below;
  const roomAbove = word.top - GAP_PX - MARGIN_PX;
  const maxHeight = Math.max(roomBelow, roomAbove);
  const height = Math.min(card.height, maxHeight);
  const top = height <= roomBelow ? below : word.top - GAP_PX - height;
  return { left: Math.max(MARGIN_PX, left), top, maxHeight };
}
