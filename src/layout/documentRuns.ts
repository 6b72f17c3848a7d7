/*
 * Turns the stored content of a paragraph into the flat list of flow runs that layout works with.
 * Paragraph items are sorted by type first, with links and ordinary fields unwrapped recursively
 * down to their runs; each run then yields one flow run per piece of content, all carrying the
 * run's formatting where their kind has any. Item types without a case yield nothing.
 */
import { definedFields } from "../model/definedFields";
import type { AxisPosition, Image } from "../model/drawing";
import type { TextFormatting } from "../model/formatting";
import type { ParagraphContent, Run, RunContent } from "../model/paragraph";
import { emuToPixels, halfPointsToPoints } from "../model/units";
import type { FlowRun, ImageFlowRun } from "./flowBlock";

const DEFAULT_IMAGE_SIZE_PX = 100;

/**
 * The runs of a paragraph that is not part of the text being written, such as that of a header.
 * Page numbers stay fields; other fields and links are no more than their text.
 */
export function convertDocumentRunsToFlowRuns(content: readonly ParagraphContent[]): FlowRun[] {
  return content.flatMap((item): FlowRun[] => {
    switch (item.type) {
      case "run":
        return convertRun(item);
      case "simpleField":
        return convertField(item.fieldType, item.content);
      case "complexField":
        return convertField(item.fieldType, item.fieldResult);
      case "hyperlink":
        return convertDocumentRunsToFlowRuns(item.children);
      default:
        return [];
    }
  });
}

function convertField(fieldType: string, result: readonly Run[]): FlowRun[] {
  if (fieldType !== "PAGE" && fieldType !== "NUMPAGES") {
    return convertDocumentRunsToFlowRuns(result);
  }
  // The field looks like the first run of its stored result, minus underline and strike; an empty
  // result gives no formatting.
  const { underline, strike, ...formatting } = convertFormatting(result[0]?.formatting);
  return [{ kind: "field", fieldType, fallback: "1", ...formatting }];
}

function convertRun({ content, formatting }: Run): FlowRun[] {
  const flowFormatting = convertFormatting(formatting);
  return content.flatMap((item: RunContent): FlowRun[] => {
    switch (item.type) {
      case "text":
        return [{ kind: "text", text: item.text, ...flowFormatting }];
      case "tab":
        return [{ kind: "tab", ...flowFormatting }];
      case "break":
        return [{ kind: "lineBreak" }];
      case "drawing":
        return [convertImage(item.image)];
      default:
        return [];
    }
  });
}

/**
 * False flags become undefined, so "off" and "not set" come out alike. Sizes arrive in
 * half-points: 24 becomes 12 points. A colour without an `rgb` value is left out, and the `ascii`
 * font wins over `hAnsi`.
 */
const convertFormatting = ({ underline, color, ...formatting }: TextFormatting = {}) =>
  definedFields({
    bold: formatting.bold || undefined,
    italic: formatting.italic || undefined,
    underline: underline && underline.style !== "none" ? (true as const) : undefined,
    strike: formatting.strike || undefined,
    color: color?.rgb && `#${color.rgb}`,
    fontSize: formatting.fontSize && halfPointsToPoints(formatting.fontSize),
    fontFamily: formatting.fontFamily?.ascii ?? formatting.fontFamily?.hAnsi,
  });

/**
 * Width and height fall back separately: a width of 0 becomes 100 pixels while a valid height is
 * kept.
 */
function convertImage({ src = "", size, alt, position }: Image): ImageFlowRun {
  return definedFields<ImageFlowRun>({
    kind: "image",
    src,
    width: emuToPixels(size.width) || DEFAULT_IMAGE_SIZE_PX,
    height: emuToPixels(size.height) || DEFAULT_IMAGE_SIZE_PX,
    alt: alt || undefined,
    position:
      position &&
      definedFields({
        horizontal: convertAxis(position.horizontal),
        vertical: convertAxis(position.vertical),
      }),
  });
}

/**
 * Only `alignment` changes its name here; `posOffset` is passed on as stored, unlike the image
 * size, which is converted to pixels.
 */
const convertAxis = (axis: AxisPosition | undefined) =>
  axis &&
  definedFields({ relativeTo: axis.relativeTo, posOffset: axis.posOffset, align: axis.alignment });
