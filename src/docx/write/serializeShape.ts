/*
 * Turns one shape or text box of the model into the XML of a drawing. Its geometry, fill and
 * outline become `wps:spPr`, the text and the body properties follow, and serializeFrame gets the
 * finished `wps:wsp` as its graphic, together with size, position and wrapping.
 */
import type { Shape } from "../../model/drawing";
import { NAMESPACES } from "./namespaces";
import {
  serializeFill,
  serializeFrame,
  serializeGeometry,
  serializeGraphic,
  serializeOutline,
  serializeTransform,
} from "./serializeDrawing";
import { element } from "./xmlText";

/** `paragraphs` is the text of the text box, already written. */
export function serializeShape(shape: Shape, paragraphs: string): string {
  const { name, wrap, textBody } = shape;
  // An empty id counts as lacking too, so an unnamed text box without one is called "TextBox 1".
  const id = shape.id || "1";
  const isTextBox = shape.shapeType === "textBox";
  const properties = [
    serializeTransform(shape),
    serializeGeometry(isTextBox ? "rect" : shape.shapeType),
    serializeFill(shape.fill),
    serializeOutline(shape.outline),
  ];
  // The text goes in only for a text box that has a `textBody`; for any other shape `paragraphs`
  // is dropped.
  const content = [
    element("wps:cNvSpPr", { txBox: isTextBox ? "1" : undefined }),
    `<wps:spPr>${properties.join("")}</wps:spPr>`,
    isTextBox && textBody
      ? `<wps:txbx><w:txbxContent>${paragraphs}</w:txbxContent></wps:txbx>`
      : "",
    serializeBodyProperties(textBody),
  ];
  return serializeFrame({
    size: shape.size,
    wrap,
    position: shape.position,
    distances: wrap ?? {},
    properties: { id, name: name || `${isTextBox ? "TextBox" : "Shape"} ${id}` },
    graphic: serializeGraphic(NAMESPACES.wps, `<wps:wsp>${content.join("")}</wps:wsp>`),
  });
}

/** Every shape needs them, even where they say nothing. */
function serializeBodyProperties(textBody: Shape["textBody"]): string {
  if (!textBody) return "<wps:bodyPr/>";
  const { anchor, anchorCenter, margins } = textBody;
  // A margin of 0 is written, a lacking one leaves its attribute out.
  return element("wps:bodyPr", {
    rot: 0,
    vert: "horz",
    anchor: anchor === "middle" ? "ctr" : anchor,
    anchorCtr: anchorCenter ? 1 : undefined,
    lIns: margins?.left,
    tIns: margins?.top,
    rIns: margins?.right,
    bIns: margins?.bottom,
  });
}
