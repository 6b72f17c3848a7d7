/*
 * Draws coloured boxes over ranges of text: it hands RangeBoxes a function that turns a range and
 * its hover and selection state into classes and inline styles. The component is memoised with
 * isSameOverlay, so another context around the same pages container does not render it again,
 * while a change of another prop does.
 */
import "./HighlightOverlay.css";
import { memo } from "react";
import { cn } from "../../../ui/cn";
import type { BoxState, MarkedRange } from "./BoxLayer";
import { isSameOverlay } from "./isSameOverlay";
import { RangeBoxes, type RangeBoxesProps } from "./RangeBoxes";

/** A stretch of text and its colours, as in CSS. */
export interface HighlightRange extends MarkedRange {
  color: string;
  /** Of the hovered and the selected one. */
  hoverColor?: string;
  borderBottom?: string;
  borderLeft?: string;
  borderTop?: string;
  textDecoration?: string;
}

type HighlightOverlayProps = Omit<RangeBoxesProps<HighlightRange>, "dress">;

/** Colours ranges of the text on the painted pages. */
export const HighlightOverlay = memo(function HighlightOverlay(props: HighlightOverlayProps) {
  // Without ranges RangeBoxes is unmounted, and its cleanup ends the drawing on the pages.
  return props.ranges.length > 0 ? <RangeBoxes {...props} dress={dressBox} /> : null;
}, isSameOverlay);

function dressBox(box: HTMLElement, range: HighlightRange, { isHovered, isSelected }: BoxState) {
  const { color, hoverColor = color, borderBottom, borderLeft, borderTop, textDecoration } = range;
  box.className = cn(
    "highlight-box",
    borderLeft && "highlight-box--striped",
    isHovered && "highlight-box--hovered",
    isSelected && "highlight-box--selected",
  );
  const background = isHovered || isSelected ? hoverColor : color;
  // BoxPainter hands the element of one range on to another, so a missing value is written as an
  // empty string: the border of the former range would stay otherwise.
  Object.assign(box.style, {
    background,
    borderBottom: borderBottom ?? "",
    borderLeft: borderLeft ?? "",
    borderTop: borderTop ?? "",
    textDecoration: textDecoration ?? "",
  });
}
