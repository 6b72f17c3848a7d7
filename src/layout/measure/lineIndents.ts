import { pixelsToTwips } from "../../model/units";
import type { FlowParagraphAttrs } from "../flow/flowBlock";
import { calculateTabWidth } from "../flow/tabStops";
import { measureTextWidth, type RunFontStyle } from "./textMetrics";

/** Where the lines of a paragraph begin and end, in pixels from the edges of their column. */
export interface LineIndents {
  /** Of the first line; its text stands behind the list marker. */
  first: number;
  markerWidth: number;
  following: number;
  right: number;
}

export function getLineIndents(attrs: FlowParagraphAttrs): LineIndents {
  const { left = 0, right = 0, firstLine = 0, hanging = 0 } = attrs.indent ?? {};
  const first = left + firstLine - hanging;
  return { first, markerWidth: getMarkerWidth(attrs, first, left), following: left, right };
}

/** Mostly with a tab behind it: to the left indent or, from a wider marker, to the next stop. */
function getMarkerWidth(attrs: FlowParagraphAttrs, start: number, leftIndent: number): number {
  const { listMarker, markerSuffix, tabs, tabInterval } = attrs;
  if (!listMarker) return 0;
  const font = getMarkerFont(attrs);
  const width = measureTextWidth(listMarker, font);
  if (markerSuffix === "nothing") return width;
  if (markerSuffix === "space") return width + measureTextWidth(" ", font);
  const end = start + width;
  // A marker can hang into the margin, where there are no stops.
  if (leftIndent <= 0 && end < leftIndent) return leftIndent - start;
  const stops = {
    explicitStops: tabs,
    defaultTabInterval: tabInterval,
    leftIndent: Math.round(pixelsToTwips(leftIndent)),
  };
  return width + calculateTabWidth(end, stops).width;
}

/** A chapter's number looks like its title. */
export const getMarkerFont = (attrs: FlowParagraphAttrs): RunFontStyle => {
  const { bold = attrs.defaultBold, italic = attrs.defaultItalic } = attrs.markerFormatting ?? {};
  return { ...getParagraphFont(attrs), bold, italic };
};

/** The font of a line without text. */
export const getParagraphFont = ({
  defaultFontFamily: fontFamily,
  defaultFontSize: fontSize,
}: FlowParagraphAttrs): RunFontStyle => ({ fontFamily, fontSize });
