/*
 * Gives the boxes over ranges an element to stand in and ties a BoxLayer to its life. The layer is
 * made once per component; a layout effect mounts it, starts the drawing on the pages and listens
 * for right clicks. Other ranges only ask for a new drawing, and a changed selectedId is passed to
 * the layer.
 */
import "./RangeBoxes.css";
import { useLayoutEffect, useRef, useState } from "react";
import { cn } from "../../../ui/cn";
import { BoxLayer, type BoxLayerProps, type MarkedRange } from "./BoxLayer";
import { clickOnRightClick } from "./clickOnRightClick";
import type { OverlayProps } from "./isSameOverlay";
import { drawOnPages, redrawSoon } from "./PaintedPages";

export interface RangeBoxesProps<Range extends MarkedRange>
  extends BoxLayerProps<Range>,
    OverlayProps {
  /** When given, also as null, the selection follows it. */
  selectedId?: string | null;
  className?: string;
}

/** Draws a box over each stretch of the painted text that a range covers. */
export function RangeBoxes<Range extends MarkedRange>(props: RangeBoxesProps<Range>) {
  const { context, ranges, selectedId, onHover, onClick, className } = props;
  const { pagesContainer } = context;
  const element = useRef<HTMLDivElement>(null);
  const [layer] = useState(() => new BoxLayer(props));
  // The mounting effect does not run again for new props, so they reach the layer here without the
  // drawing being stopped and started.
  layer.props = props;
  useLayoutEffect(() => {
    if (!element.current) return;
    const unmount = layer.mount(element.current);
    const stopDrawing = drawOnPages(pagesContainer, layer.draw, layer.drawLines);
    const stopListening = clickOnRightClick(pagesContainer, element.current, layer.isForRightClick);
    // Undone in reverse order: the drawing ends before the layer is unmounted, so no later drawing
    // reaches it.
    return () => {
      stopListening();
      stopDrawing();
      unmount();
    };
  }, [layer, pagesContainer]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other ranges are drawn anew.
  useLayoutEffect(() => redrawSoon(pagesContainer), [pagesContainer, ranges]);
  // Stands after the mounting effect because effects run in their order here: the first selection
  // meets a layer that is already mounted.
  useLayoutEffect(() => {
    if (selectedId !== undefined) layer.select(selectedId);
  }, [layer, selectedId]);
  return (
    <div
      ref={element}
      className={cn("range-boxes", (onHover || onClick) && "range-boxes--clickable", className)}
      data-highlight-overlay="true"
    />
  );
}
