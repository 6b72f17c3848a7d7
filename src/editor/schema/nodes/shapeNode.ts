import type { NodeSpec } from "prosemirror-model";
import { createNodeExtension } from "../base/extension";
import { floatSide, type ShapeAttrs, shapeAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { shapeDrawing } from "./shapeDrawing";

const shapeNodeSpec: NodeSpec = {
  inline: true,
  group: "inline",
  atom: true,
  selectable: false, // nobody sees it on the pages, nor that a letter would take its place
  draggable: true,
  attrs: specAttrs<ShapeAttrs>({
    shapeType: "rect",
    shapeId: null,
    width: 100,
    height: 80,
    fillColor: null,
    fillType: "solid",
    gradientType: null,
    gradientAngle: null,
    gradientStops: null,
    outlineWidth: 1,
    outlineColor: "#000000",
    outlineStyle: "solid",
    transform: null,
    displayMode: "inline",
    cssFloat: null,
    wrapType: "inline",
    shadowColor: null,
    shadowBlur: null,
    shadowOffsetX: null,
    shadowOffsetY: null,
    glowColor: null,
    glowRadius: null,
  }),
  parseDOM: [
    {
      tag: "span.docx-shape",
      priority: 60,
      getAttrs: (element) => readDataAttrs(element, TEXT_ATTRS, NUMBER_ATTRS),
    },
  ],
  toDOM(node) {
    const attrs = shapeAttrs(node);
    // A size of 0 or null becomes 100 by 80, the same as the schema's defaults, and the data
    // attributes carry that result.
    const width = attrs.width || 100;
    const height = attrs.height || 80;
    return [
      "span",
      {
        class: "docx-shape",
        "data-shape-type": attrs.shapeType || "rect",
        "data-shape-id": attrs.shapeId || null,
        "data-width": width,
        "data-height": height,
        "data-fill-color": attrs.fillColor || null,
        "data-fill-type": attrs.fillType || null,
        "data-gradient-type": attrs.gradientType || null,
        "data-gradient-angle": attrs.gradientAngle,
        "data-gradient-stops": attrs.gradientStops || null,
        "data-outline-width": attrs.outlineWidth || null,
        "data-outline-color": attrs.outlineColor || null,
        "data-outline-style": attrs.outlineStyle || null,
        "data-transform": attrs.transform || null,
        "data-display-mode": attrs.displayMode,
        "data-css-float": attrs.cssFloat,
        "data-wrap-type": attrs.wrapType,
        "data-shadow-color": attrs.shadowColor || null,
        "data-shadow-blur": attrs.shadowBlur,
        "data-shadow-offset-x": attrs.shadowOffsetX,
        "data-shadow-offset-y": attrs.shadowOffsetY,
        "data-glow-color": attrs.glowColor || null,
        "data-glow-radius": attrs.glowRadius,
        style: shapeStyle(attrs, width, height).join("; "),
      },
      shapeDrawing(attrs, width, height),
    ];
  },
};

const TEXT_ATTRS = [
  "shapeType",
  "shapeId",
  "fillColor",
  "fillType",
  "gradientType",
  "gradientStops",
  "outlineColor",
  "outlineStyle",
  "transform",
  "displayMode",
  "cssFloat",
  "wrapType",
  "shadowColor",
  "glowColor",
];
/**
 * Kept apart from the texts because HTML holds strings, while the drawing calculates with these
 * values.
 */
const NUMBER_ATTRS = [
  "width",
  "height",
  "gradientAngle",
  "outlineWidth",
  "shadowBlur",
  "shadowOffsetX",
  "shadowOffsetY",
  "glowRadius",
];

function shapeStyle(attrs: ShapeAttrs, width: number, height: number): string[] {
  // The line height of 0 keeps the span from adding the space of a text line around the drawing.
  const style = [
    "display: inline-block",
    `width: ${width}px`,
    `height: ${height}px`,
    "vertical-align: middle",
    "line-height: 0",
  ];
  if (attrs.transform) style.push(`transform: ${attrs.transform}`);
  const side = floatSide(attrs);
  // These come after `display: inline-block` on purpose: in one style attribute the later
  // declaration wins, so a block shape does become a block. A float takes precedence over block
  // display.
  if (side) style.push(`float: ${side}`, "margin: 4px 8px");
  else if (attrs.displayMode === "block") style.push("display: block", "margin: 4px auto");

  const shadows: string[] = [];
  if (attrs.shadowColor) {
    const { shadowOffsetX, shadowOffsetY, shadowBlur, shadowColor } = attrs;
    // With a colour alone, the shadow is 2px to the right, 2px down and blurred by 4px.
    const lengths = `${shadowOffsetX || 2}px ${shadowOffsetY || 2}px ${shadowBlur || 4}px`;
    shadows.push(`drop-shadow(${lengths} ${shadowColor})`);
  }
  // A glow is a shadow without an offset and needs both values: radius 5 and `#00FF00` give
  // `drop-shadow(0 0 5px #00FF00)`.
  if (attrs.glowColor && attrs.glowRadius) {
    shadows.push(`drop-shadow(0 0 ${attrs.glowRadius}px ${attrs.glowColor})`);
  }
  // Shadow and glow share one declaration, since a second `filter` would replace the first.
  if (shadows.length) style.push(`filter: ${shadows.join(" ")}`);
  return style;
}

export const ShapeExtension = createNodeExtension({
  name: "shape",
  schemaNodeName: "shape",
  nodeSpec: shapeNodeSpec,
});
