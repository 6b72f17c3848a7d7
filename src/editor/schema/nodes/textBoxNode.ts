/*
 * Defines a block node that holds paragraphs and tables, and turns it into a div and back. The
 * attributes travel as data attributes, and the parse rule reads only those. The inline style is
 * worked out from the same attributes on each rendering, for display alone, so a new attribute
 * needs an entry both in the parse rule and in the rendering to survive a copy through HTML.
 */
import type { NodeSpec } from "prosemirror-model";
import { createNodeExtension } from "../base/extension";
import { floatSide, type TextBoxAttrs, textBoxAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";

/**
 * An empty box does not fit the content rule: at least one paragraph or table must stay in it.
 * `isolating` keeps edits at the box's edge, such as Backspace at its start, from joining its
 * content with what is outside.
 */
const textBoxNodeSpec: NodeSpec = {
  group: "block",
  content: "(paragraph | table)+",
  isolating: true,
  draggable: true,
  attrs: specAttrs<TextBoxAttrs>({
    width: 200,
    height: null,
    textBoxId: null,
    fillColor: null,
    outlineWidth: null,
    outlineColor: null,
    outlineStyle: null,
    marginTop: 4,
    marginBottom: 4,
    marginLeft: 7,
    marginRight: 7,
    verticalAlign: null,
    displayMode: "inline",
    cssFloat: null,
    wrapType: "inline",
    _origins: null,
  }),
  parseDOM: [
    {
      tag: "div.docx-textbox",
      // The id is read by hand because the DOM calls `data-textbox-id` `textboxId`, while the
      // attribute is spelled `textBoxId`.
      getAttrs: (element) => ({
        textBoxId: element.dataset.textboxId || null,
        ...readDataAttrs(
          element,
          [
            "fillColor",
            "outlineColor",
            "outlineStyle",
            "verticalAlign",
            "displayMode",
            "cssFloat",
            "wrapType",
          ],
          [
            "width",
            "height",
            "outlineWidth",
            "marginTop",
            "marginBottom",
            "marginLeft",
            "marginRight",
          ],
        ),
      }),
    },
  ],
  // ProseMirror leaves out an attribute whose value is null, so an empty or zero width is not
  // written. The margins go without `||`, which lets a margin of 0 come back as 0. `_origins` is
  // not written at all. The final 0 marks where the content goes.
  toDOM(node) {
    const attrs = textBoxAttrs(node);
    return [
      "div",
      {
        class: "docx-textbox",
        "data-width": attrs.width || null,
        "data-height": attrs.height || null,
        "data-textbox-id": attrs.textBoxId || null,
        "data-fill-color": attrs.fillColor || null,
        "data-outline-width": attrs.outlineWidth || null,
        "data-outline-color": attrs.outlineColor || null,
        "data-outline-style": attrs.outlineStyle || null,
        "data-margin-top": attrs.marginTop,
        "data-margin-bottom": attrs.marginBottom,
        "data-margin-left": attrs.marginLeft,
        "data-margin-right": attrs.marginRight,
        "data-vertical-align": attrs.verticalAlign || null,
        "data-display-mode": attrs.displayMode,
        "data-css-float": attrs.cssFloat,
        "data-wrap-type": attrs.wrapType,
        style: textBoxStyle(attrs).join("; "),
      },
      0,
    ];
  },
};

const JUSTIFY_CONTENT = new Map([
  ["middle", "center"],
  ["center", "center"],
  ["bottom", "flex-end"],
]);

function textBoxStyle(attrs: TextBoxAttrs): string[] {
  const style: string[] = [];
  if (attrs.width) style.push(`width: ${attrs.width}px`);
  if (attrs.height) style.push(`min-height: ${attrs.height}px`);
  if (attrs.fillColor) style.push(`background-color: ${attrs.fillColor}`);
  // Without a positive width the outline's colour and style are not used, and the box gets a thin
  // border in the theme's colour.
  if (attrs.outlineWidth && attrs.outlineWidth > 0) {
    const { outlineWidth, outlineStyle, outlineColor } = attrs;
    style.push(`border: ${outlineWidth}px ${outlineStyle ?? "solid"} ${outlineColor ?? "#000000"}`);
  } else {
    style.push("border: 1px solid var(--doc-border, #d1d5db)");
  }
  // In CSS order: top, right, bottom, left. Only null falls back, so a top margin of 0 with the
  // other defaults gives "0px 7px 4px 7px".
  const margins = [
    attrs.marginTop ?? 4,
    attrs.marginRight ?? 7,
    attrs.marginBottom ?? 4,
    attrs.marginLeft ?? 7,
  ];
  style.push(`padding: ${margins.map((px) => `${px}px`).join(" ")}`);

  // Other values, and null, find nothing in the map and leave the content at the top. The column
  // direction is what makes `justify-content` act vertically.
  const justifyContent = JUSTIFY_CONTENT.get(attrs.verticalAlign ?? "");
  if (justifyContent) {
    style.push("display: flex", "flex-direction: column", `justify-content: ${justifyContent}`);
  }
  // A float wins over block display, whose auto margins would centre the box.
  const side = floatSide(attrs);
  if (side) style.push(`float: ${side}`, "margin: 4px 8px");
  else if (attrs.displayMode === "block") style.push("margin-left: auto", "margin-right: auto");
  style.push("box-sizing: border-box", "overflow: hidden", "position: relative");
  return style;
}

export const TextBoxExtension = createNodeExtension({
  name: "textBox",
  schemaNodeName: "textBox",
  nodeSpec: textBoxNodeSpec,
});
