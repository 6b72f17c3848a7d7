/*
 * Draws a ruler as wide as the zoomed page and places margins, indents and tab stops on it.
 * Positions are computed in twips and turned into pixels by `toPx`. A drag goes the other way: the
 * pointer's place becomes twips, `findDraggedValue` makes the marker's value of it, and the
 * matching callback is told. The ruler does not store the new value, so a marker moves once the
 * props change.
 */
import "./rulers.css";
import { type MouseEvent, useRef, useState } from "react";
import type { TabStop } from "../../../model/formatting";
import type { SectionProperties } from "../../../model/section";
import { formatPx, pixelsToTwips, twipsToPixels } from "../../../model/units";
import { cn } from "../../../ui/cn";
import { findDraggedValue, type HorizontalMarker } from "./horizontalMarkers";
import { RulerTicks } from "./RulerTicks";
import { DragTooltip, IndentTriangle, TabStopMarker } from "./rulerMarkers";
import {
  DEFAULT_MARGIN_TWIPS,
  DEFAULT_PAGE_WIDTH_TWIPS,
  formatValueForTooltip,
  type RulerUnit,
} from "./rulerScale";
import { useMarkerDrag } from "./useMarkerDrag";

/** Lengths are twips; the indents are those of the selected paragraph and count from the margins. */
interface HorizontalRulerProps {
  sectionProps?: SectionProperties | null;
  zoom?: number;
  /** Whether the markers can be dragged. */
  editable?: boolean;
  unit?: RulerUnit;
  indentLeft?: number;
  indentRight?: number;
  /**
   * The first-line triangle is drawn even when the ruler is not editable; those for the left and
   * right indents also need `editable` and a callback.
   */
  showFirstLineIndent?: boolean;
  firstLineIndent?: number;
  /** Whether `firstLineIndent` leads to the left, whatever its sign. */
  hangingIndent?: boolean;
  /**
   * Positions count from the left margin plus gutter, not from the indent, and must differ because
   * they serve as keys.
   */
  tabStops?: readonly TabStop[] | null;
  onLeftMarginChange?: (twips: number) => void;
  onRightMarginChange?: (twips: number) => void;
  onIndentLeftChange?: (twips: number) => void;
  onIndentRightChange?: (twips: number) => void;
  /** Told a number below 0 for a hanging indent. */
  onFirstLineIndentChange?: (twips: number) => void;
  onTabStopRemove?: (position: number) => void;
}

/** Shows the margins of the page with the indents and tab stops of the paragraph, and lets them be dragged. */
export function HorizontalRuler(props: HorizontalRulerProps) {
  const { sectionProps, zoom = 1, editable = false, unit = "inch" } = props;
  const { indentLeft = 0, indentRight = 0, firstLineIndent = 0, hangingIndent = false } = props;
  // Defaults stand in for a missing section as well as for single missing lengths.
  const {
    pageWidth = DEFAULT_PAGE_WIDTH_TWIPS,
    marginLeft = DEFAULT_MARGIN_TWIPS,
    gutter = 0,
    marginRight = DEFAULT_MARGIN_TWIPS,
  } = sectionProps ?? {};
  const toPx = (twips: number) => formatPx(twipsToPixels(twips) * zoom);

  // A marker whose callback is absent can't be dragged and isn't marked as draggable. The `Record`
  // type demands an entry for each marker.
  const reports: Record<HorizontalMarker, ((twips: number) => void) | undefined> = {
    leftMargin: props.onLeftMarginChange,
    rightMargin: props.onRightMarginChange,
    firstLineIndent: props.onFirstLineIndentChange,
    leftIndent: props.onIndentLeftChange,
    rightIndent: props.onIndentRightChange,
  };
  const ruler = useRef<HTMLDivElement>(null);
  const [tooltip, setTooltip] = useState<{ x: number; y: number; value: number } | null>(null);
  const { dragged, startDrag } = useMarkerDrag<HorizontalMarker>((marker, { clientX }) => {
    const box = ruler.current?.getBoundingClientRect();
    if (!box) return;
    // Undoes what `toPx` does: with the ruler's left edge at 100, the pointer at 292 and a zoom of
    // 2, the place is (292 − 100) / 2 = 96 unzoomed pixels, then converted to twips.
    const at = pixelsToTwips((clientX - box.left) / zoom);
    const line = { pageWidth, marginLeft, gutter, marginRight, indentLeft, indentRight };
    const value = findDraggedValue(marker, at, line);
    // The tooltip follows the pointer sideways but stays at the ruler's top edge, and shows the
    // same value that is reported next.
    setTooltip({ x: clientX, y: box.top, value });
    reports[marker]?.(value);
  });
  /** What a marker needs to be dragged, and to look like it. */
  const draggable = (marker: HorizontalMarker) => ({
    "data-draggable": (editable && reports[marker] !== undefined) || undefined,
    "data-dragged": dragged === marker || undefined,
    onMouseDown: (event: MouseEvent) => {
      if (!editable || !reports[marker]) return;
      // Forgets the value of the last drag, which would otherwise show until this one has moved.
      setTooltip(null);
      startDrag(marker, event);
    },
  });

  // The gutter adds to the left margin, so the shaded margin, the indents and the tab stops all
  // start beyond it.
  const textLeft = marginLeft + gutter;
  const textStart = textLeft + indentLeft;
  // With a text start of 2160 and an indent of 360, the first line is at 2520, or at 1800 when
  // hanging. `Math.abs` makes a hanging −360 give 1800 as well, where a plain minus would push it
  // to the right.
  const firstLine = textStart + (hangingIndent ? -Math.abs(firstLineIndent) : firstLineIndent);
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the markers are for the pointer alone.
    <div
      ref={ruler}
      role="slider"
      aria-label="Horizontal ruler"
      aria-valuemin={0}
      aria-valuemax={pageWidth}
      aria-valuenow={marginLeft}
      className={cn("docx-ruler", dragged && "is-dragging")}
      style={{ width: toPx(pageWidth) }}
    >
      <div
        className="docx-ruler__margin"
        style={{ left: 0, width: toPx(textLeft) }}
        {...draggable("leftMargin")}
      />
      <div
        className="docx-ruler__margin"
        style={{ right: 0, width: toPx(marginRight) }}
        {...draggable("rightMargin")}
      />
      <RulerTicks pageTwips={pageWidth} zoom={zoom} unit={unit} />
      {props.showFirstLineIndent && (
        <IndentTriangle
          label="First line indent"
          left={toPx(firstLine)}
          {...draggable("firstLineIndent")}
        />
      )}
      {editable && props.onIndentLeftChange && (
        <IndentTriangle
          label="Left indent"
          pointsUp
          left={toPx(textStart)}
          {...draggable("leftIndent")}
        />
      )}
      {editable && props.onIndentRightChange && (
        <IndentTriangle
          label="Right indent"
          left={toPx(pageWidth - marginRight - indentRight)}
          {...draggable("rightIndent")}
        />
      )}
      {props.tabStops?.map((stop) => (
        <TabStopMarker
          key={stop.position}
          stop={stop}
          left={toPx(textLeft + stop.position)}
          onRemove={() => props.onTabStopRemove?.(stop.position)}
        />
      ))}
      {dragged && tooltip && (
        <DragTooltip x={tooltip.x} y={tooltip.y}>
          {formatValueForTooltip(tooltip.value, unit)}
        </DragTooltip>
      )}
    </div>
  );
}
