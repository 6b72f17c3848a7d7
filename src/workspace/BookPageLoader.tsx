import "./BookPageLoader.css";
import type { CSSProperties } from "react";
import { cn } from "../ui/cn";

/** Pixels: the open book, its spine, how far the pages lie inside the covers, and the corners. */
const SIZES = {
  xs: { w: 18, h: 14, spine: 2, pageGap: 1, radius: 1 },
  sm: { w: 28, h: 22, spine: 3, pageGap: 1, radius: 1 },
  md: { w: 44, h: 34, spine: 4, pageGap: 2, radius: 2 },
  lg: { w: 64, h: 50, spine: 5, pageGap: 2, radius: 2 },
  xl: { w: 80, h: 62, spine: 6, pageGap: 3, radius: 3 },
};

/** The words of a page, a line each: where it lies, then the start, width and opacity of its bars. */
const WORDS: [y: number, ...bars: [x: number, width: number, opacity: number][]][] = [
  [11, [7, 21, 0.28], [31, 19, 0.23], [53, 16, 0.26], [72, 13, 0.21]],
  [23, [7, 27, 0.25], [37, 21, 0.29], [61, 15, 0.24]],
  [35, [7, 15, 0.22], [25, 23, 0.27], [51, 18, 0.24], [72, 12, 0.2]],
  [47, [7, 24, 0.26], [34, 17, 0.22], [54, 20, 0.28]],
  [59, [7, 18, 0.24], [28, 25, 0.27], [56, 14, 0.21], [73, 11, 0.23]],
  [71, [7, 29, 0.25], [39, 17, 0.22]],
];

const bars = WORDS.flatMap(([y, ...line]) =>
  line.map(
    ([x, width, opacity]) =>
      `<rect x="${x}" y="${y}" width="${width}" height="4.5" rx="1.2" opacity="${opacity}"/>`,
  ),
);
const TEXT_PAGE_DATA_URI = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" preserveAspectRatio="none">${bars.join("")}</svg>`,
)}`;

interface BookPageLoaderProps {
  size?: keyof typeof SIZES;
  /** The covers are lighter shades of it. */
  color?: string;
  className?: string;
}

/** An open book whose pages turn for as long as something takes. */
export function BookPageLoader({ size = "md", color = "#38bdf8", className }: BookPageLoaderProps) {
  const { w, h, spine, pageGap, radius } = SIZES[size];
  const style = {
    "--w": `${w}px`,
    "--h": `${h}px`,
    "--spine": `${spine}px`,
    "--gap": `${pageGap}px`,
    "--radius": `${radius}px`,
    "--color": color,
    "--words": `url("${TEXT_PAGE_DATA_URI}")`,
  } as CSSProperties;
  return (
    <div role="status" aria-label="Loading" className={cn("book-loader", className)} style={style}>
      <b />
      <i />
      <i />
      <i />
    </div>
  );
}
