import { DOMSerializer, type Node, type NodeSpec } from "prosemirror-model";
import { createNodeExtension } from "../base/extension";
import { floatSide, type ImageAttrs, imageAttrs } from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { BESIDE_TEXT_PX } from "./distancesFromText";

/**
 * `src` has no default, so a node cannot be created without it. `readImage` can be named here
 * before its definition because function declarations are hoisted; a constant would fail on load.
 */
const imageNodeSpec = {
  inline: true,
  group: "inline",
  draggable: true,
  attrs: {
    src: {},
    ...specAttrs<Omit<ImageAttrs, "src">>({
      alt: null,
      title: null,
      width: null,
      height: null,
      rId: null,
      wrapType: "inline",
      displayMode: "inline",
      cssFloat: null,
      transform: null,
      distTop: null,
      distBottom: null,
      distLeft: null,
      distRight: null,
      position: null,
      borderWidth: null,
      borderColor: null,
      borderStyle: null,
      wrapText: null,
      _picture: null,
    }),
  },
  parseDOM: [{ tag: "img[src]", getAttrs: readImage }],
  toDOM(node) {
    const attrs = imageAttrs(node);
    const { className, style } = imagePlacement(attrs);
    return [
      "img",
      {
        src: attrs.src,
        class: className,
        alt: attrs.alt || null,
        title: attrs.title || null,
        "data-rid": attrs.rId || null,
        "data-wrap-type": attrs.wrapType,
        "data-display-mode": attrs.displayMode,
        "data-css-float": attrs.cssFloat,
        "data-transform": attrs.transform || null,
        "data-border-width": attrs.borderWidth || null,
        "data-border-color": attrs.borderColor || null,
        "data-border-style": attrs.borderStyle || null,
        width: attrs.width || null,
        height: attrs.height || null,
        style: style.join("; "),
      },
    ];
  },
} satisfies NodeSpec;

/** A picture in an editing view. `show` fills the element, which comes without a source. */
export function renderImage(node: Node, show: (image: HTMLImageElement, src: string) => void) {
  // Null counts as a given value, so the required `src` is accepted, and the serializer then
  // leaves the attribute out. The browser therefore loads nothing before `show` decides what to
  // set.
  const bare = node.type.create({ ...node.attrs, src: null }, null, node.marks);
  const { dom } = DOMSerializer.renderSpec(document, imageNodeSpec.toDOM(bare));
  show(dom as HTMLImageElement, node.attrs.src);
  return { dom };
}

/**
 * `getAttribute` keeps the source as written, where the `src` property would give a resolved
 * address. A size of 0 becomes null, which means that no size is set.
 */
function readImage(element: HTMLElement) {
  const image = element instanceof HTMLImageElement ? element : null;
  return {
    src: element.getAttribute("src"),
    alt: image?.alt || null,
    title: element.title || null,
    width: image?.width || null,
    height: image?.height || null,
    rId: element.dataset.rid || null,
    ...readDataAttrs(
      element,
      ["wrapType", "displayMode", "cssFloat", "transform", "borderColor", "borderStyle"],
      ["borderWidth"],
    ),
  };
}

function imagePlacement(attrs: ImageAttrs): { className: string; style: string[] } {
  const { width, height, transform, borderWidth } = attrs;
  const { distTop, distRight, distBottom, distLeft } = attrs;
  const style: string[] = [];
  let className = "docx-image";

  if (width) style.push(`width: ${width}px`);
  if (height) style.push(`height: ${height}px`);
  // In a narrow column `max-width` can shrink the width while the height stays fixed; `contain`
  // then keeps the picture from being distorted.
  style.push("max-width: 100%", width && height ? "object-fit: contain" : "height: auto");

  // A float takes precedence over block display.
  const side = floatSide(attrs);
  if (side) {
    className += ` docx-image-float docx-image-float-${side}`;
    // The side that faces the text never touches it.
    const right = distRight || (side === "left" ? BESIDE_TEXT_PX : 0);
    const left = distLeft || (side === "right" ? BESIDE_TEXT_PX : 0);
    // CSS order is top, right, bottom, left. A picture on the left with only a bottom distance of
    // 5 and a left one of 3 gets `0px 12px 5px 3px`.
    const margins = [distTop ?? 0, right, distBottom ?? 0, left];
    style.push(`float: ${side}`, `margin: ${margins.map((px) => `${px}px`).join(" ")}`);
  } else if (attrs.displayMode === "block") {
    className += " docx-image-block";
    style.push("display: block", "margin-left: auto", "margin-right: auto");
    // The automatic side margins centre the picture; vertical ones are added only when positive.
    if (distTop && distTop > 0) style.push(`margin-top: ${distTop}px`);
    if (distBottom && distBottom > 0) style.push(`margin-bottom: ${distBottom}px`);
  }

  if (transform) style.push(`transform: ${transform}`);
  if (borderWidth && borderWidth > 0) {
    const { borderStyle, borderColor } = attrs;
    // A width of 2 with neither style nor colour gives `2px solid #000000`.
    style.push(`border: ${borderWidth}px ${borderStyle ?? "solid"} ${borderColor ?? "#000000"}`);
  }
  return { className, style };
}

export const ImageExtension = createNodeExtension({
  name: "image",
  schemaNodeName: "image",
  nodeSpec: imageNodeSpec,
});
