/*
 * Turns picture, shape and text box nodes into runs that hold one drawing record each. The
 * attributes of a node are in pixels and CSS terms, so sizes, distances and border widths become
 * EMU, colours lose their hash, and transform strings are parsed back into a rotation and flips.
 * Outline and colour helpers are shared by pictures, shapes and text boxes. Fields without a value
 * are set to undefined on purpose, so that a missing setting stays apart from a real zero.
 */
import type { Node } from "prosemirror-model";
import { anyFields, definedFields } from "../../../model/definedFields";
import type {
  AxisPosition,
  DrawingOutline,
  DrawingPosition,
  DrawingTransform,
  Image,
  Shape,
  ShapeFill,
} from "../../../model/drawing";
import type { ColorValue } from "../../../model/formatting";
import type { Paragraph, Run } from "../../../model/paragraph";
import { pixelsToEmu } from "../../../model/units";
import {
  type ImageAttrs,
  type ImageAxisPosition,
  imageAttrs,
  type ShapeAttrs,
  shapeAttrs,
  textBoxAttrs,
} from "../../schema/base/nodeAttrs";
import { shiftOfTurn } from "./drawingToNode";

export const createImageRun = (node: Node): Run => ({
  type: "run",
  content: [{ type: "drawing", image: createImage(node) }],
});

/** The size in which a picture without one is shown. */
const SHOWN_IMAGE_PIXELS = 100;

export function createImage(node: Node): Image {
  const attrs = imageAttrs(node);
  // Each side falls back by itself: a picture 300 pixels wide without a height is written as 300
  // by 100 pixels.
  const size = {
    width: pixelsToEmu(attrs.width ?? SHOWN_IMAGE_PIXELS),
    height: pixelsToEmu(attrs.height ?? SHOWN_IMAGE_PIXELS),
  };
  // Needed before the position, because the offsets of a turned picture are corrected by a shift
  // that depends on both its size and its transform.
  const transform = transformOf(attrs.transform);
  return definedFields<Image>({
    type: "image",
    rId: attrs.rId ?? "",
    src: attrs.src,
    picture: attrs._picture ?? undefined,
    alt: attrs.alt || undefined,
    title: attrs.title || undefined,
    size,
    wrap: definedFields({
      type: attrs.wrapType ?? "inline",
      wrapText: attrs.wrapText || undefined,
      distT: pixelsToEmu(attrs.distTop ?? 0),
      distB: pixelsToEmu(attrs.distBottom ?? 0),
      distL: pixelsToEmu(attrs.distLeft ?? 0),
      distR: pixelsToEmu(attrs.distRight ?? 0),
    }),
    position: positionOf(attrs, shiftOfTurn(size, transform)),
    transform,
    outline: outlineOf(attrs.borderWidth, attrs.borderColor, attrs.borderStyle),
  });
}

function positionOf({ position, cssFloat }: ImageAttrs, turn: number): DrawingPosition | undefined {
  // Given a side only since the file was read: it has to stand there, too.
  if (!position && (cssFloat === "left" || cssFloat === "right")) {
    // The side is written as an alignment, which takes no offset; only the vertical offset has to
    // carry the shift of a turned picture.
    return {
      horizontal: { relativeTo: "column", alignment: cssFloat },
      vertical: { relativeTo: "paragraph", posOffset: turn },
    };
  }
  // A position with only one axis is dropped as a whole, since the record needs both.
  if (!position?.horizontal || !position.vertical) return undefined;
  // The shift has opposite signs on the two axes: with a turn of 50, offsets of 200 and 200 become
  // 150 across and 250 down.
  return {
    horizontal: axisPosition(position.horizontal, "column", -turn),
    vertical: axisPosition(position.vertical, "paragraph", turn),
  };
}

/**
 * The axis's own reference wins over the default. A missing offset has to stay missing, as adding
 * the shift to it would give NaN, while an offset of 0 is shifted like others.
 */
const axisPosition = (axis: ImageAxisPosition, relativeTo: string, shift: number): AxisPosition =>
  definedFields<AxisPosition>({
    relativeTo: axis.relativeTo || relativeTo,
    alignment: axis.align,
    posOffset: axis.posOffset === undefined ? undefined : axis.posOffset + shift,
  });

function transformOf(css: string | null): DrawingTransform | undefined {
  if (!css) return undefined;
  // Without a match Number gets undefined and gives NaN, which falls to undefined just as a
  // rotation of 0 does. "rotate(90deg) scaleX(-1)" gives a rotation of 90 and flipH, with flipV
  // left undefined.
  return anyFields<DrawingTransform>({
    rotation: Number(/rotate\(([-\d.]+)deg\)/.exec(css)?.[1]) || undefined,
    flipH: css.includes("scaleX(-1)") || undefined,
    flipV: css.includes("scaleY(-1)") || undefined,
  });
}

/** None without a width. */
function outlineOf(
  width: number | null,
  color: string | null,
  style: string | null,
): DrawingOutline | undefined {
  if (!width || width <= 0) return undefined;
  // A CSS border style that the map does not know, such as "double", becomes solid, and so does a
  // missing one.
  return definedFields<DrawingOutline>({
    width: pixelsToEmu(width),
    color: color ? hexColor(color) : undefined,
    style: DASH_STYLES.get(style ?? "") ?? "solid",
  });
}

const DASH_STYLES = new Map([
  ["dotted", "dot"],
  ["dashed", "dash"],
]);

/**
 * Takes "#FF0000" to "FF0000".
 */
const hexColor = (cssColor: string): ColorValue => ({ rgb: cssColor.replace("#", "") });

export function createShapeRun(node: Node): Run {
  // Unlike a picture, a shape without a width or height gets a size of 0, not a visible default.
  const attrs = shapeAttrs(node);
  const shape = definedFields<Shape>({
    type: "shape",
    shapeType: attrs.shapeType || "rect",
    id: attrs.shapeId || undefined,
    size: { width: pixelsToEmu(attrs.width ?? 0), height: pixelsToEmu(attrs.height ?? 0) },
    fill: fillOf(attrs),
    outline: outlineOf(attrs.outlineWidth, attrs.outlineColor, attrs.outlineStyle),
  });
  return { type: "run", content: [{ type: "shape", shape }] };
}

function fillOf(attrs: ShapeAttrs): ShapeFill | undefined {
  const { fillType, fillColor, gradientStops } = attrs;
  if (fillType === "gradient" && gradientStops) {
    // Stops that cannot be read must not leave the shape without a fill: it gets its plain colour,
    // or black when there is none.
    return (
      gradientOf(attrs, gradientStops) ?? { type: "solid", color: hexColor(fillColor || "000000") }
    );
  }
  if (fillColor) return { type: fillType || "solid", color: hexColor(fillColor) };
  // An explicit "none" is kept apart from undefined, which says nothing about the fill.
  return fillType === "none" ? { type: "none" } : undefined;
}

/** Undefined when the stops, which may come from a pasted page, are no such list. */
function gradientOf(
  { gradientType, gradientAngle }: ShapeAttrs,
  json: string,
): ShapeFill | undefined {
  // The mapping stands inside the try as well: text such as {"a":1} is valid JSON but has no map
  // method, and a stop without a colour string fails in hexColor. Both end in undefined.
  try {
    const stops: { position: number; color: string }[] = JSON.parse(json);
    return {
      type: "gradient",
      gradient: definedFields({
        type: gradientType || "linear",
        angle: gradientAngle ?? undefined,
        stops: stops.map(({ position, color }) => ({ position, color: hexColor(color) })),
      }),
    };
  } catch {
    return undefined;
  }
}

/** A text box stands in its run as a shape. */
export function createTextBoxRun(node: Node, content: readonly Paragraph[]): Run {
  const attrs = textBoxAttrs(node);
  // Tests for null and not for falsy values, so that a margin of 0 is written as 0 and only an
  // unset one is left out.
  const emu = (pixels: number | null) => (pixels === null ? undefined : pixelsToEmu(pixels));
  const shape = definedFields<Shape>({
    type: "shape",
    shapeType: "textBox",
    id: attrs.textBoxId || undefined,
    size: { width: pixelsToEmu(attrs.width ?? 0), height: pixelsToEmu(attrs.height ?? 0) },
    fill: attrs.fillColor ? { type: "solid", color: hexColor(attrs.fillColor) } : undefined,
    outline: outlineOf(attrs.outlineWidth, attrs.outlineColor, attrs.outlineStyle),
    textBody: {
      content: content.length > 0 ? content : [{ type: "paragraph", content: [] }],
      margins: definedFields({
        top: emu(attrs.marginTop),
        bottom: emu(attrs.marginBottom),
        left: emu(attrs.marginLeft),
        right: emu(attrs.marginRight),
      }),
    },
  });
  return { type: "run", content: [{ type: "shape", shape }] };
}
