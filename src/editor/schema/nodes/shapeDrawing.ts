/*
 * Builds the SVG picture of a shape as a nested description for ProseMirror's serializer.
 * `shapeDrawing` picks the fill, adds a gradient definition where there is one and places the
 * outline from `getShapeSVG` after it. Fill and stroke are set on the svg element, from which the
 * outline inherits them.
 */
import type { DOMOutputSpec } from "prosemirror-model";
import type { ShapeAttrs } from "../base/nodeAttrs";

// Pasted HTML sets a shape's colours and stops. The toolkit turns these descriptions into elements
// and attributes, so no value can become markup.

/** The picture of a shape, as wide and high as the node says. */
export function shapeDrawing(attrs: ShapeAttrs, width: number, height: number): DOMOutputSpec {
  const isGradient = attrs.fillType === "gradient" && attrs.gradientStops;
  // The fill finds its gradient by this id, so a shape without an id of its own gets a random one
  // to keep it apart from others on the page.
  const gradientId = `grad-${attrs.shapeId || Math.random().toString(36).slice(2, 8)}`;
  const gradient = isGradient ? buildSVGGradientDef(gradientId, attrs) : null;
  const fill = isGradient ? `url(#${gradientId})` : plainFill(attrs);
  const shape = getShapeSVG(attrs.shapeType || "rect", width, height);
  // The part before the space is the namespace, which the children inherit. Without it the browser
  // would create unknown HTML elements that draw nothing.
  return [
    "http://www.w3.org/2000/svg svg",
    {
      width,
      height,
      viewBox: `0 0 ${width} ${height}`,
      style: `fill:${fill};stroke:${attrs.outlineColor || "#000000"};stroke-width:${attrs.outlineWidth || 1}`,
      "stroke-dasharray": DASHES.get(attrs.outlineStyle) ?? null,
    },
    ...(gradient ? [["defs", gradient]] : []),
    shape,
  ];
}

/**
 * Also serves a gradient shape that has no stops. A missing colour gives white, while "none"
 * leaves the shape open.
 */
const plainFill = ({ fillType, fillColor }: ShapeAttrs) =>
  fillType === "none" ? "none" : fillColor || "#ffffff";

/**
 * Styles that are not listed get no dash attribute and are drawn as a solid line.
 */
const DASHES = new Map([
  ["dashed", "8 4"],
  ["dotted", "2 2"],
]);

/**
 * For 100 by 80, a rounded rectangle has a radius of 8 and a triangle the points `50,0 100,80
 * 0,80`. An unknown type is drawn as a rectangle.
 */
export function getShapeSVG(type: string, w: number, h: number): DOMOutputSpec {
  switch (type) {
    case "ellipse":
    case "oval":
      return ["ellipse", { cx: w / 2, cy: h / 2, rx: w / 2, ry: h / 2 }];
    case "roundRect":
      return ["rect", { x: 0, y: 0, width: w, height: h, rx: Math.min(w, h) / 10 }];
    case "triangle":
    case "isosTriangle":
      return ["polygon", { points: `${w / 2},0 ${w},${h} 0,${h}` }];
    case "diamond":
      return ["polygon", { points: `${w / 2},0 ${w},${h / 2} ${w / 2},${h} 0,${h / 2}` }];
    case "line":
    case "straightConnector1":
      return ["line", { x1: 0, y1: h / 2, x2: w, y2: h / 2 }];
    default:
      return ["rect", { x: 0, y: 0, width: w, height: h }];
  }
}

/** Null when the stops cannot be read. */
export function buildSVGGradientDef(
  gradId: string,
  attrs: Pick<ShapeAttrs, "gradientType" | "gradientAngle" | "gradientStops">,
): DOMOutputSpec | null {
  const stops = readStops(attrs.gradientStops);
  if (!stops) return null;
  const children = stops.map(({ position, color }) => [
    "stop",
    { offset: `${Math.round(position / 1000)}%`, "stop-color": color },
  ]);
  if (/^(radial|rectangular|path)$/.test(attrs.gradientType ?? "")) {
    return ["radialGradient", { id: gradId, cx: "50%", cy: "50%", r: "50%" }, ...children];
  }
  // 0 degrees run from the bottom to the top, 90 from the left to the right.
  const angle = (((attrs.gradientAngle ?? 0) - 90) * Math.PI) / 180;
  // Turns a sine or cosine from -1 to 1 into 0% to 100%. For 90 degrees the angle is 0, so the
  // line runs from x 0% to 100% at y 50%.
  const percent = (value: number) => `${Math.round(50 + 50 * value)}%`;
  const line = {
    x1: percent(-Math.cos(angle)),
    y1: percent(-Math.sin(angle)),
    x2: percent(Math.cos(angle)),
    y2: percent(Math.sin(angle)),
  };
  return ["linearGradient", { id: gradId, ...line }, ...children];
}

/**
 * JSON can hold anything, so the conversions force each entry into the declared types. A null
 * attribute counts as an empty list, not as unreadable.
 */
function readStops(json: string | null): { position: number; color: string }[] | null {
  try {
    const stops: unknown = JSON.parse(json ?? "[]");
    return Array.isArray(stops)
      ? stops.map((stop) => ({ position: Number(stop?.position), color: String(stop?.color) }))
      : null;
  } catch {
    return null;
  }
}
