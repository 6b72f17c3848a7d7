import type { ColorValue } from "./formatting";
import type { Paragraph } from "./paragraph";
import type { PackedPicture } from "./read/packedPictures";

export type WrapType =
  "inline" | "square" | "tight" | "through" | "topAndBottom" | "behind" | "inFront";

/** How text flows around a drawing; distances in EMU. */
export type DrawingWrap = Readonly<{
  type: WrapType;
  wrapText?: string;
  distT?: number;
  distB?: number;
  distL?: number;
  distR?: number;
}>;

export type AxisPosition = Readonly<{
  relativeTo: string;
  alignment?: string;
  /** EMU; may be negative. */
  posOffset?: number;
}>;

export type DrawingPosition = Readonly<{ horizontal?: AxisPosition; vertical?: AxisPosition }>;

/** EMU. */
export type DrawingSize = Readonly<{ width: number; height: number }>;

export type DrawingTransform = Readonly<{
  /** Degrees. */
  rotation?: number;
  flipH?: true;
  flipV?: true;
}>;

/** A border line; `width` in EMU, `style` a preset dash name of the file format. */
export type DrawingOutline = Readonly<{
  width?: number;
  cap?: string;
  color?: ColorValue;
  style?: string;
  headEnd?: LineEnd;
  tailEnd?: LineEnd;
}>;

/** An arrowhead or the like. */
export type LineEnd = Readonly<{ type: string; width?: string; length?: string }>;

export type Image = Readonly<{
  type: "image";
  /** A relationship id of the part that holds the picture; "" when it names none. */
  rId: string;
  /** The relationship leads to a file outside the package. */
  linked?: true;
  size: DrawingSize;
  wrap: DrawingWrap;
  id?: string;
  alt?: string;
  title?: string;
  decorative?: true;
  /** A data URL, or the `address` of a packed picture. */
  src?: string;
  /** What `src` names, where it did not come with the package. */
  picture?: PackedPicture;
  mimeType?: string;
  filename?: string;
  position?: DrawingPosition;
  /** Room that effects such as shadows take beyond the size, in EMU. */
  padding?: Readonly<{ left: number; top: number; right: number; bottom: number }>;
  transform?: DrawingTransform;
  outline?: DrawingOutline;
}>;

export type GradientStop = Readonly<{
  /** Thousandths of a percent. */
  position: number;
  color: ColorValue;
}>;

export type ShapeFill = Readonly<{
  type: "solid" | "gradient" | "none";
  color?: ColorValue;
  gradient?: Readonly<{ type: string; angle?: number; stops: readonly GradientStop[] }>;
}>;

/** A shape or text box that the author drew in the editor. */
export type Shape = Readonly<{
  type: "shape";
  shapeType: string;
  id?: string;
  name?: string;
  size: DrawingSize;
  position?: DrawingPosition;
  wrap?: DrawingWrap;
  fill?: ShapeFill;
  outline?: DrawingOutline;
  transform?: DrawingTransform;
  textBody?: Readonly<{
    content: readonly Paragraph[];
    anchor?: string;
    anchorCenter?: boolean;
    /** EMU. */
    margins?: Readonly<{ top?: number; bottom?: number; left?: number; right?: number }>;
  }>;
}>;
