/*
 * Checks which elements get a frame in the line and how large it is in pixels, from small pieces
 * of XML in the newer and the older notation.
 */
import { expect, test } from "vitest";
import { readEmbeddedObject } from "./embeddedObject";

/**
 * At 914400 EMU to the inch and 96 pixels to the inch, this is 96 × 48.
 */
const drawing = (container: string, uri: string) =>
  `<w:drawing><wp:${container}><wp:extent cx="914400" cy="457200"/><a:graphicData uri="${uri}"/></wp:${container}></w:drawing>`;
/**
 * The first element has no style, so the reader must look further for the size.
 */
const shape = (style: string) => `<w:object><v:shapetype/><v:shape style="${style}"/></w:object>`;

// Null comes from a size of zero as well as from a place beside the text.
test.each([
  ["a chart", drawing("inline", "http://drawings/2006/chart"), "Chart 96 × 48"],
  ["a diagram", drawing("inline", "http://drawings/2006/diagram"), "Diagram 96 × 48"],
  ["a chart beside the text", drawing("anchor", "http://drawings/2006/chart"), null],
  ["an object of another program", shape("width:72pt;height:1in"), "Object 96 × 96"],
  ["a shape beside the text", shape("position:absolute;width:72pt;height:1in"), null],
  ["a line across the page", shape("width:0;height:1.5pt"), null],
  ["no object", "<w:ruby/>", null],
])("the room of %s", (_what, xml, expected) => {
  const object = readEmbeddedObject(xml);
  expect(object && `${object.name} ${object.width} × ${object.height}`).toBe(expected);
});
