/*
 * Draws a column as high as all pages with their gaps, but puts a scale and two margin markers
 * only beside the pages that usePagesInView returns. A press on a marker of the first page starts
 * useMarkerDrag, which hands back pointer positions; these are turned into twips, bounded by
 * keepWithin and passed to the change callbacks. The component keeps no margin of its own: a
 * marker moves only once new sectionProps come in.
 */
import "./rulers.css";
import { type MouseEvent, useRef } from "react";
import type { SectionProperties } from "../../../model/section";
import { formatPx, pixelsToTwips, twipsToPixels } from "../../../model/units";
import { cn } from "../../../ui/cn";
import { RulerTicks } from "./RulerTicks";
import {
  DEFAULT_MARGIN_TWIPS,
  DEFAULT_PAGE_HEIGHT_TWIPS,
  keepWithin,
  MIN_TEXT_TWIPS,
  type RulerUnit,
} from "./rulerScale";
import { useMarkerDrag } from "./useMarkerDrag";
import { usePagesInView } from "./usePagesInView";

interface VerticalRulerProps {
  sectionProps?: SectionProperties | null;
  zoom?: number;
  /** Whether the markers of the first page can be dragged. */
  editable?: boolean;
  unit?: RulerUnit;
  pageCount?: number;
  /** Pixels at a zoom of 1. */
  pageGap?: number;
  onTopMarginChange?: (twips: number) => void;
  onBottomMarginChange?: (twips: number) => void;
}

/** Shows the upper and lower margins beside every page, and lets them be dragged on the first one. */
export function VerticalRuler(props: VerticalRulerProps) {
  const { sectionProps, zoom = 1, editable = false, unit = "inch" } = props;
  const { pageCount = 1, pageGap = 24, onTopMarginChange, onBottomMarginChange } = props;
  const pageHeight = sectionProps?.pageHeight ?? DEFAULT_PAGE_HEIGHT_TWIPS;
  // The minus sign says that the margin does not give way to a high header or footer.
  const marginTop = Math.abs(sectionProps?.marginTop ?? DEFAULT_MARGIN_TWIPS);
  const marginBottom = Math.abs(sectionProps?.marginBottom ?? DEFAULT_MARGIN_TWIPS);
  const toPixels = (twips: number) => twipsToPixels(twips) * zoom;

  const ruler = useRef<HTMLDivElement>(null);
  // From the top of one page to the top of the next, with the zoom in both parts. The column's
  // height takes one gap off again, since none follows the last page: three pages have two gaps.
  const pitch = toPixels(pageHeight) + pageGap * zoom;
  const pages = usePagesInView(ruler, pageCount, pitch);
  const { dragged, startDrag } = useMarkerDrag<"topMargin" | "bottomMargin">(
    (marker, { clientY }) => {
      // Pointer and ruler are both measured in the window, and the ruler anew at each report, so
      // scrolling during a drag does not falsify the result. Only the first page starts a drag,
      // and its top is the ruler's, so no page offset is needed.
      const top = ruler.current?.getBoundingClientRect().top ?? 0;
      const at = pixelsToTwips((clientY - top) / zoom);
      // Whichever margin is dragged, the other one and MIN_TEXT_TWIPS stay free. With the default
      // sizes room is 15840 - 720 = 15120, so the top margin stops at 15120 - 1440 = 13680.
      const room = pageHeight - MIN_TEXT_TWIPS;
      if (marker === "topMargin") onTopMarginChange?.(keepWithin(0, at, room - marginBottom));
      else onBottomMarginChange?.(keepWithin(0, pageHeight - at, room - marginTop));
    },
  );
  const markers = [
    { marker: "topMargin", label: "Top margin", at: marginTop },
    { marker: "bottomMargin", label: "Bottom margin", at: pageHeight - marginBottom },
  ] as const;
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the markers are for the pointer alone.
    <div
      ref={ruler}
      role="slider"
      aria-label="Vertical ruler"
      aria-valuemin={0}
      aria-valuemax={pageHeight}
      aria-valuenow={marginTop}
      className={cn("docx-ruler", "docx-ruler--vertical", dragged && "is-dragging")}
      style={{ height: formatPx(pageCount * pitch - pageGap * zoom) }}
    >
      {pages.map((page) => (
        <div key={page} className="docx-ruler__page" style={{ top: formatPx(page * pitch) }}>
          <RulerTicks pageTwips={pageHeight} zoom={zoom} unit={unit} isVertical />
          {markers.map(({ marker, label, at }) => {
            // Later pages show the same margins, but a press on their markers does nothing.
            const isDraggable = editable && page === 0;
            return (
              <div
                key={marker}
                role="img"
                aria-label={label}
                className="docx-ruler__page-margin"
                style={{ top: formatPx(toPixels(at)) }}
                data-draggable={isDraggable || undefined}
                data-dragged={(page === 0 && dragged === marker) || undefined}
                onMouseDown={(event: MouseEvent) => isDraggable && startDrag(marker, event)}
              />
            );
          })}
        </div>
      ))}
    </div>
  );
}
