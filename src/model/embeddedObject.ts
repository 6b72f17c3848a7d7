import { type FoundElement, findElements } from "./read/findElements";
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
  const elements = findElements(xml);
  const size = readDrawingSize(elements) ?? readShapeSize(elements);
  if (!size || !(size.width > 0 && size.height > 0)) return null;
  const uris = elements.map(({ attributes }) => attributes.get("uri") ?? "");
  const name = uris.map((uri) => NAMES.get(uri.slice(uri.lastIndexOf("/") + 1))).find(Boolean);
  return { name: name ?? "Object", ...size, xml };
}

const NAMES = new Map([
  ["chart", "Chart"],
  ["diagram", "Diagram"],
]);

/** Undefined where the element holds no drawing. */
function readDrawingSize(elements: readonly FoundElement[]) {
  const container = elements.find(({ name }) => name === "wp:inline" || name === "wp:anchor");
  if (!container) return undefined;
  const extent = container.children.find(({ name }) => name === "wp:extent");
  const isInline = container.name === "wp:inline";
  const lengthOf = (name: string) =>
    isInline ? emuToPixels(Number(extent?.attributes.get(name) ?? 0)) : 0;
  return { width: lengthOf("cx"), height: lengthOf("cy") };
}

/** Of the older kind, whose size is a style. */
function readShapeSize(elements: readonly FoundElement[]) {
  const style = elements.map(({ attributes }) => attributes.get("style")).find(Boolean) ?? "";
  if (/position:\s*absolute/.test(style)) return undefined;
  const lengthOf = (name: string) =>
    Math.round(
      ptToPx(parsePoints(new RegExp(`(?:^|;)\\s*${name}:\\s*([^;\\s]+)`).exec(style)?.[1]) ?? 0),
    );
  return { width: lengthOf("width"), height: lengthOf("height") };
}
