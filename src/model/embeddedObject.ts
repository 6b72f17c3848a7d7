import { parsePoints } from "./read/readProperties";
import { emuToPixels, ptToPx } from "./units";

/** What stands in a line of text and cannot be shown, such as a chart: a frame takes its room. */
export type EmbeddedObject = Readonly<{
  name: string;
  /** Pixels. */
  width: number;
  height: number;
  /** The element as it stands in the file. */
  xml: string;
}>;

/** Null for any other element, and for what has a place of its own on the page. */
export function readEmbeddedObject(xml: string): EmbeddedObject | null {
  const size = readDrawingSize(xml) ?? readShapeSize(xml);
  if (!size?.width || !size.height) return null;
  const [, kind = ""] = /\suri="[^"]*\/(chart|diagram)"/.exec(xml) ?? [];
  return { name: NAMES.get(kind) ?? "Object", ...size, xml };
}

const NAMES = new Map([
  ["chart", "Chart"],
  ["diagram", "Diagram"],
]);

/** Undefined where the element holds no drawing. */
function readDrawingSize(xml: string) {
  const [, container] = /<wp:(inline|anchor)[\s>]/.exec(xml) ?? [];
  if (!container) return undefined;
  const [extent = ""] = (container === "inline" && /<wp:extent\s[^>]*>/.exec(xml)) || [];
  const lengthOf = (name: string) =>
    emuToPixels(Number(new RegExp(`\\s${name}="(\\d+)"`).exec(extent)?.[1] ?? 0));
  return { width: lengthOf("cx"), height: lengthOf("cy") };
}

/** Of the older kind, whose size is a style. */
function readShapeSize(xml: string) {
  const [, style = ""] = /\sstyle="([^"]*)"/.exec(xml) ?? [];
  if (/position:\s*absolute/.test(style)) return undefined;
  const lengthOf = (name: string) =>
    Math.round(
      ptToPx(parsePoints(new RegExp(`(?:^|;)\\s*${name}:\\s*([^;\\s]+)`).exec(style)?.[1]) ?? 0),
    );
  return { width: lengthOf("width"), height: lengthOf("height") };
}
