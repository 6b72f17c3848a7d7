import type { PageMarginChoice } from "./manuscriptPages";

const GRAPH_MAX_W = 220;
const GRAPH_MAX_H = 320;

/** Pixels. */
interface PagePreview {
  width: number;
  height: number;
  text: { left: number; top: number; width: number; height: number };
}

/** A small picture of the page with its margins; all lengths are twips. Without a size it is a blank page. */
export function drawPage(
  width: number | null,
  height: number | null,
  margins: PageMarginChoice,
): PagePreview {
  const isKnown = width !== null && height !== null && width > 0 && height > 0;
  const fit = isKnown ? Math.min(GRAPH_MAX_W / width, GRAPH_MAX_H / height) : 0;
  const drawn = isKnown
    ? { width: Math.round(width * fit), height: Math.round(height * fit) }
    : { width: GRAPH_MAX_W, height: GRAPH_MAX_H };
  const scale = isKnown ? drawn.width / width : 0;
  const { top, right, bottom, left } = margins;
  return {
    ...drawn,
    text: {
      left: left * scale,
      top: top * scale,
      width: Math.max(1, drawn.width - (left + right) * scale),
      height: Math.max(1, drawn.height - (top + bottom) * scale),
    },
  };
}
