/*
 * Turns pictures and shapes of the model into editor nodes. Sizes and distances go from EMU to
 * pixels, colours and outlines to CSS values, while the offsets of a picture's position stay in
 * EMU. How text wraps around a picture decides first its float and from that its display mode. The
 * small converters at the end serve both kinds of drawing.
 */
import type { Node } from "prosemirror-model";
import type {
  AxisPosition,
  DrawingOutline,
  DrawingPosition,
  DrawingSize,
  DrawingTransform,
  DrawingWrap,
  Image,
  Shape,
} from "../../../model/drawing";
import type { ColorValue } from "../../../model/formatting";
import { EMU_PER_INCH, emuToPixels, PIXELS_PER_INCH, roundPixels } from "../../../model/units";
import type { CssFloat, DisplayMode, ImageAttrs, ShapeAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";

export function convertModelImage({ size, wrap, position, outline, ...image }: Image): Node {
  const cssFloat = floatOf(wrap, position);
  // A picture of 96 by 48 pixels turned by 90 degrees stands 24 pixels further right and 24
  // further up than its unturned frame, hence the opposite signs for the two axes below.
  const turn = shiftOfTurn(size, image.transform);
  return schema.nodes.image.create({
    src: image.src ?? "",
    _picture: image.picture,
    alt: image.alt,
    title: image.title,
    width: pixelsOrAbsent(size.width),
    height: pixelsOrAbsent(size.height),
    rId: image.rId,
    wrapType: wrap.type,
    wrapText: wrap.wrapText,
    cssFloat,
    displayMode: displayModeOf(wrap, cssFloat),
    transform: cssTransform(image.transform),
    distTop: pixelsOrAbsent(wrap.distT),
    distBottom: pixelsOrAbsent(wrap.distB),
    distLeft: pixelsOrAbsent(wrap.distL),
    distRight: pixelsOrAbsent(wrap.distR),
    position: position && {
      horizontal: axisPosition(position.horizontal, turn),
      vertical: axisPosition(position.vertical, -turn),
    },
    ...(outline?.width && {
      borderWidth: outlinePixels(outline),
      borderColor: cssColor(outline.color),
      borderStyle: BORDER_STYLES.get(outline.style ?? "") ?? "solid",
    }),
  } satisfies Optional<ImageAttrs>);
}

/** The side on which a picture floats; text that stands only on its left leaves it the right one. */
function floatOf(wrap: DrawingWrap, position: DrawingPosition | undefined): CssFloat {
  // Other kinds of wrapping, such as behind the text, never float, whatever their alignment says.
  if (wrap.type !== "square" && wrap.type !== "tight" && wrap.type !== "through") return "none";
  if (wrap.wrapText === "left") return "right";
  if (wrap.wrapText === "right") return "left";
  const alignment = position?.horizontal?.alignment;
  // With text on both sides the alignment decides. A centred picture, or one placed by an offset
  // alone, gets "none" and so becomes a block.
  return alignment === "left" || alignment === "right" ? alignment : "none";
}

function displayModeOf(wrap: DrawingWrap, cssFloat: CssFloat): DisplayMode {
  if (wrap.type === "inline") return "inline";
  return cssFloat === "none" ? "block" : "float";
}

/**
 * Files give the corner that a picture would have unturned. From there to that of one on its side it is so
 * far to the right, and as far up; in EMU.
 */
export const shiftOfTurn = ({ width, height }: DrawingSize, turn: DrawingTransform | undefined) =>
  Math.abs(turn?.rotation ?? 0) % 180 === 90 ? Math.round((width - height) / 2) : 0;

/**
 * The shift touches a numeric offset alone. An axis that is placed by alignment keeps its offset
 * undefined, since adding to it would give NaN.
 */
const axisPosition = (axis: AxisPosition | undefined, shift: number) =>
  axis && {
    relativeTo: axis.relativeTo,
    posOffset: axis.posOffset === undefined ? undefined : axis.posOffset + shift,
    align: axis.alignment,
  };

const BORDER_STYLES = new Map([
  ["dot", "dotted"],
  ["sysDot", "dotted"],
  ["dash", "dashed"],
  ["lgDash", "dashed"],
  ["dashDot", "dashed"],
  ["lgDashDot", "dashed"],
  ["lgDashDotDot", "dashed"],
  ["sysDash", "dashed"],
  ["sysDashDot", "dashed"],
  ["sysDashDotDot", "dashed"],
]);

export type TextBox = Shape & Required<Pick<Shape, "textBody">>;

/**
 * A text body that is there but empty does not count, so such a shape is treated like one without
 * text.
 */
export const isTextBox = (shape: Shape): shape is TextBox =>
  (shape.textBody?.content.length ?? 0) > 0;

/** A shape without text. */
export function convertShape({ size, fill, outline, ...shape }: Shape): Node {
  const gradient = fill?.type === "gradient" ? fill.gradient : undefined;
  // The node holds its stops as one JSON string. A stop whose colour has no RGB value turns black
  // here, so that it still has a colour.
  const stops = gradient?.stops.map(({ position, color }) => ({
    position,
    color: cssColor(color) ?? "#000000",
  }));
  return schema.nodes.shape.create({
    shapeType: shape.shapeType || "rect",
    shapeId: shape.id,
    width: pixelsOrAbsent(size.width),
    height: pixelsOrAbsent(size.height),
    fillType: fill?.type,
    fillColor: cssColor(fill?.color),
    gradientType: gradient?.type,
    gradientAngle: gradient?.angle,
    gradientStops: stops && JSON.stringify(stops),
    outlineWidth: outline?.width ? outlinePixels(outline) : undefined,
    outlineColor: cssColor(outline?.color),
    outlineStyle: outline && (outline.style ?? "solid"),
    transform: cssTransform(shape.transform),
  } satisfies Optional<ShapeAttrs>);
}

/** What is left out takes the node's default. */
type Optional<Attrs> = { [Name in keyof Attrs]?: Attrs[Name] | undefined };

/**
 * Zero becomes undefined too, and ProseMirror fills an undefined attribute with its default. A
 * width of 0 therefore ends as the default width, not as an invisible picture.
 */
export const pixelsOrAbsent = (emu: number | undefined) => emuToPixels(emu) || undefined;

/** Keeps two decimals: an outline of one point is 1.33 pixels wide. */
export const outlinePixels = ({ width = 0 }: DrawingOutline) =>
  roundPixels((width / EMU_PER_INCH) * PIXELS_PER_INCH);

export const cssColor = (color: ColorValue | undefined) =>
  color?.rgb ? `#${color.rgb}` : undefined;

/**
 * CSS applies the functions from right to left, so the drawing is mirrored first and then turned;
 * in the other order a mirrored drawing would turn the other way. A rotation of 90 with `flipH`
 * gives "rotate(90deg) scaleX(-1)", and no change at all gives undefined.
 */
function cssTransform(transform: DrawingTransform | undefined): string | undefined {
  const parts: string[] = [];
  if (transform?.rotation) parts.push(`rotate(${transform.rotation}deg)`);
  if (transform?.flipH) parts.push("scaleX(-1)");
  if (transform?.flipV) parts.push("scaleY(-1)");
  return parts.join(" ") || undefined;
}
