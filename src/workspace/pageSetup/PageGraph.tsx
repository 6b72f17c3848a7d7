/*
 * Draws a small SVG picture of a page. A tint covers the whole paper and the text area is laid on
 * it in paper colour, so only the margins look tinted. The picture is made taller for the size
 * beneath it only when there is a size to tell.
 */
import { formatPageSize } from "./formatPageSize";
import type { PageMarginChoice } from "./manuscriptPages";
import { drawPage } from "./pagePreview";

interface PageGraphProps {
  /** Twips. */
  width: number | null;
  height: number | null;
  margins: PageMarginChoice;
}

export function PageGraph({ width, height, margins }: PageGraphProps) {
  const page = drawPage(width, height, margins);
  // left and top become x and y; the rest goes onto the rectangle under its own names.
  const { left, top, ...text } = page.text;
  const size = formatPageSize(width, height);
  return (
    <svg
      className="page-graph"
      width={page.width}
      height={page.height + (size ? ROOM_FOR_SIZE_PX : 0)}
      role="img"
      aria-label="Preview of the page"
    >
      <rect width={page.width} height={page.height} fill="var(--doc-paper)" />
      <rect width={page.width} height={page.height} fill="rgb(59 130 246 / 15%)" />
      <rect x={left} y={top} {...text} fill="var(--doc-paper)" />
      <rect x={0.5} y={0.5} width={page.width - 1} height={page.height - 1} />
      {size && (
        <text x={page.width / 2} y={page.height + 14}>
          {size}
        </text>
      )}
    </svg>
  );
}

/**
 * The size is placed 14 below the page, which leaves 4 of these beneath it.
 */
const ROOM_FOR_SIZE_PX = 18;
