/*
 * Writes pictures, and the frames that can hold any graphic, as drawing XML.
 * serializeDrawingContent gathers a picture's distances, names and locks and hands them, with the
 * graphic from serializePicGraphic, to serializeFrame, which sets the whole in line with the text
 * or anchors it with a position and a wrap. The functions for transform, fill, outline and colour
 * each give one element to put into such a graphic. Nothing is kept between calls. Lengths are
 * written as they come, while angles are turned from degrees into the format's units.
 */
import type {
  AxisPosition,
  DrawingOutline,
  DrawingPosition,
  DrawingSize,
  DrawingTransform,
  DrawingWrap,
  Image,
  LineEnd,
  ShapeFill,
} from "../../model/drawing";
import type { ColorValue } from "../../model/formatting";
import type { RunContent } from "../../model/paragraph";
import { DRAWING_NAMESPACE, PICTURE_NAMESPACE } from "./namespaces";
import {
  type AttributeValues,
  attributes,
  element,
  elementOfAttributes,
  escapeXml,
} from "./xmlText";

/** Nothing for a picture without a relationship: any other id would show another picture. */
export function serializeDrawingContent({
  image,
}: Extract<RunContent, { type: "drawing" }>): string {
  const { wrap, alt, padding } = image;
  if (!image.rId) {
    console.warn("[docx] Left out a picture that names no file:", image.filename ?? alt ?? "");
    return "";
  }
  const id = image.id || "1";
  const isInline = wrap.type === "inline";
  // Padding goes before the distances of the wrap, side by side, and a padding of 0 counts: top 0
  // with distT 3 gives 0. For the name, in contrast, an empty title or file name is passed over.
  // Only a picture in line with the text is marked hidden for being decorative.
  return serializeFrame({
    size: image.size,
    wrap,
    position: image.position,
    distances: {
      distT: padding?.top ?? wrap.distT,
      distB: padding?.bottom ?? wrap.distB,
      distL: padding?.left ?? wrap.distL,
      distR: padding?.right ?? wrap.distR,
    },
    properties: {
      id,
      name: image.title || image.filename || `Picture ${id}`,
      descr: alt,
      hidden: isInline && image.decorative ? "1" : undefined,
    },
    locks: element("a:graphicFrameLocks", { "xmlns:a": DRAWING_NAMESPACE, noChangeAspect: "1" }),
    graphic: serializePicGraphic(image),
  });
}

export function serializePicGraphic(image: Image): string {
  const id = image.id || "0";
  const properties = { id, name: image.filename || `image${id}`, descr: image.alt };
  // A linked picture is referred to by r:link, one inside the package by r:embed. The prefix `r`
  // is not declared here, as `a` and `pic` are, so the root of the part has to declare it.
  const blip = { [image.linked ? "r:link" : "r:embed"]: image.rId };
  const picture = [
    `<pic:nvPicPr>${element("pic:cNvPr", properties)}<pic:cNvPicPr/></pic:nvPicPr>`,
    `<pic:blipFill>${element("a:blip", blip)}<a:stretch><a:fillRect/></a:stretch></pic:blipFill>`,
    `<pic:spPr>${serializeTransform(image)}${serializeGeometry("rect")}${serializeOutline(image.outline)}</pic:spPr>`,
  ].join("");
  return serializeGraphic(
    PICTURE_NAMESPACE,
    `<pic:pic xmlns:pic="${PICTURE_NAMESPACE}">${picture}</pic:pic>`,
  );
}

export const serializeGraphic = (uri: string, content: string) =>
  `<a:graphic xmlns:a="${DRAWING_NAMESPACE}"><a:graphicData uri="${uri}">${content}</a:graphicData></a:graphic>`;

export const serializeGeometry = (name: string) =>
  `<a:prstGeom prst="${escapeXml(name)}"><a:avLst/></a:prstGeom>`;

type Distances = Pick<DrawingWrap, "distT" | "distB" | "distL" | "distR">;

/**
 * What serializeFrame needs to know, kept apart from Image so that other graphics can be framed
 * too.
 */
type Frame = Readonly<{
  size: DrawingSize;
  /** In line with the text when there is none. */
  wrap: DrawingWrap | undefined;
  /**
   * Used only when the frame floats; a frame in line with the text has no place of its own.
   */
  position: DrawingPosition | undefined;
  /**
   * A side that is missing counts as 0.
   */
  distances: Distances;
  properties: AttributeValues;
  /**
   * XML to stand inside wp:cNvGraphicFramePr, not attributes.
   */
  locks?: string;
  graphic: string;
}>;

/** A `w:drawing` that stands in line with the text or floats, whatever its graphic shows. */
export function serializeFrame(frame: Frame): string {
  const { size, wrap, position, distances, properties, locks, graphic } = frame;
  const { distT = 0, distB = 0, distL = 0, distR = 0 } = distances;
  // Kept apart from `object` because an anchor needs its wrap element between the two.
  const extent = `<wp:extent${attributes({ cx: size.width, cy: size.height })}/>${NO_EFFECT_EXTENT}`;
  const object = `${element("wp:docPr", properties)}${element("wp:cNvGraphicFramePr", {}, locks)}${graphic}`;
  const margins = { distT, distB, distL, distR };
  if (!wrap || wrap.type === "inline") {
    return `<w:drawing>${element("wp:inline", margins, extent + object)}</w:drawing>`;
  }
  // With simplePos at 0 the wp:simplePos element below is not used for placing, yet the format
  // demands that it be there.
  const anchor = {
    ...margins,
    simplePos: 0,
    relativeHeight: 251658240,
    behindDoc: wrap.type === "behind" ? 1 : 0,
    locked: 0,
    layoutInCell: 1,
    allowOverlap: 1,
  };
  const place = `<wp:simplePos x="0" y="0"/>${serializePosition(position ?? {})}`;
  // The format fixes this order: position, extent, wrap, then the object's properties and graphic.
  const content = place + extent + serializeWrap(wrap) + object;
  return `<w:drawing>${element("wp:anchor", anchor, content)}</w:drawing>`;
}

const NO_EFFECT_EXTENT = '<wp:effectExtent l="0" t="0" r="0" b="0"/>';

/**
 * An axis without a position starts at offset 0 from the column or the paragraph.
 */
export const serializePosition = ({ horizontal, vertical }: DrawingPosition): string =>
  serializeAxis("wp:positionH", horizontal ?? { relativeTo: "column" }) +
  serializeAxis("wp:positionV", vertical ?? { relativeTo: "paragraph" });

function serializeAxis(name: string, { relativeTo, alignment, posOffset }: AxisPosition): string {
  // An axis holds either an alignment or an offset. When both are given the alignment wins:
  // "center" with 5 writes only the alignment.
  const place = alignment
    ? `<wp:align>${escapeXml(alignment)}</wp:align>`
    : `<wp:posOffset>${posOffset || 0}</wp:posOffset>`;
  return element(name, { relativeFrom: relativeTo }, place);
}

/** The whole rectangle: the text follows no finer outline. */
const WRAP_POLYGON = `<wp:wrapPolygon edited="0"><wp:start x="0" y="0"/>${[
  [0, 21600],
  [21600, 21600],
  [21600, 0],
  [0, 0],
]
  .map(([x, y]) => `<wp:lineTo x="${x}" y="${y}"/>`)
  .join("")}</wp:wrapPolygon>`;

export function serializeWrap(wrap: DrawingWrap): string {
  const side = { wrapText: wrap.wrapText || "bothSides" };
  switch (wrap.type) {
    case "square":
      return element("wp:wrapSquare", side);
    case "tight":
      return element("wp:wrapTight", side, WRAP_POLYGON);
    case "through":
      return element("wp:wrapThrough", side, WRAP_POLYGON);
    case "topAndBottom":
      return "<wp:wrapTopAndBottom/>";
    // Both "behind" and "inFront" end here. Text flows around neither, and what tells them apart
    // is behindDoc on the anchor. An inline wrap does not get this far from serializeFrame.
    default:
      return "<wp:wrapNone/>";
  }
}

const ANGLE_UNITS_PER_DEGREE = 60000;

export function serializeTransform({
  size,
  transform,
}: Readonly<{ size: DrawingSize; transform?: DrawingTransform }>): string {
  const { rotation, flipH, flipV } = transform ?? {};
  // The attribute takes whole numbers, so 90 degrees becomes 5400000 and fractions are rounded. A
  // rotation of 0 writes no attribute at all.
  const turned = {
    rot: rotation ? Math.round(rotation * ANGLE_UNITS_PER_DEGREE) : undefined,
    flipH: flipH && "1",
    flipV: flipV && "1",
  };
  const extent = element("a:ext", { cx: size.width, cy: size.height });
  return element("a:xfrm", turned, `<a:off x="0" y="0"/>${extent}`);
}

/**
 * No fill and "none" are both written out as a:noFill. A solid fill without a colour, or a
 * gradient without its data, gives "" instead, which says nothing about the fill.
 */
export function serializeFill(fill: ShapeFill | undefined): string {
  if (!fill || fill.type === "none") return "<a:noFill/>";
  const { color, gradient } = fill;
  if (fill.type === "solid" && color) return serializeSolidFill(color);
  if (fill.type !== "gradient" || !gradient) return "";
  const stops = gradient.stops.map((stop) =>
    element("a:gs", { pos: stop.position }, serializeDrawingColor(stop.color)),
  );
  const angle = (gradient.angle ?? 0) * ANGLE_UNITS_PER_DEGREE;
  // Only a linear gradient has a direction to write.
  const line = gradient.type === "linear" ? element("a:lin", { ang: angle, scaled: "1" }) : "";
  return `<a:gradFill><a:gsLst>${stops.join("")}</a:gsLst>${line}</a:gradFill>`;
}

const serializeSolidFill = (color: ColorValue) =>
  `<a:solidFill>${serializeDrawingColor(color)}</a:solidFill>`;

export function serializeOutline(outline: DrawingOutline | undefined): string {
  if (!outline) return "";
  const { width, cap, color, style } = outline;
  // A width of 0 is a value and is written as w="0"; only a missing one is left out.
  const line = { w: width, cap };
  const content = [
    color ? serializeSolidFill(color) : "",
    elementOfAttributes("a:prstDash", { val: style === "solid" ? undefined : style }),
    serializeLineEnd("a:headEnd", outline.headEnd),
    serializeLineEnd("a:tailEnd", outline.tailEnd),
  ].join("");
  // With neither content nor attributes this gives "", so an empty outline leaves no a:ln behind.
  // A "solid" style counts as no content, since it writes no dash element.
  return content ? element("a:ln", line, content) : elementOfAttributes("a:ln", line);
}

const serializeLineEnd = (name: string, end: LineEnd | undefined) =>
  end ? element(name, { type: end.type, w: end.width, len: end.length }) : "";

/**
 * A fixed colour wins over a theme colour and loses its "#": "#111111" becomes "111111". A theme
 * colour takes one modifier at most: the shade is used only when there is no tint to write.
 */
export function serializeDrawingColor(color: ColorValue | undefined): string {
  if (color?.rgb) return element("a:srgbClr", { val: color.rgb.replace("#", "") });
  if (!color?.themeColor) return "";
  const modifier =
    elementOfAttributes("a:tint", { val: color.themeTint }) ||
    elementOfAttributes("a:shade", { val: color.themeShade });
  return element("a:schemeClr", { val: color.themeColor }, modifier);
}
