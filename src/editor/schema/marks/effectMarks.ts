/*
 * Defines the marks for character spacing, emphasis marks and the emboss, imprint, shadow and
 * outline effects. Each is drawn as a span with a class of its own and is known by that class when
 * parsed, since several share the text-shadow property. Marks with values also write them to data
 * attributes, which are what parsing reads; the CSS is only for show.
 */
import type { MarkSpec } from "prosemirror-model";
import { formatPx, halfPointsToPixels, twipsToPixels } from "../../../model/units";
import { createMarkExtension } from "../base/extension";
import { type MarkAttrs, markAttrs } from "../base/markAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { EMBOSS_SHADOW, IMPRINT_SHADOW, TEXT_SHADOW } from "./formattingToCss";
import { classRule } from "./markRules";

export const CharacterSpacingExtension = createMarkExtension({
  name: "characterSpacing",
  schemaMarkName: "characterSpacing",
  markSpec: {
    attrs: specAttrs<MarkAttrs["characterSpacing"]>({
      spacing: null,
      position: null,
      scale: null,
      kerning: null,
    }),
    parseDOM: [
      classRule("span.docx-char-spacing", (element) =>
        readDataAttrs(element, [], ["spacing", "position", "scale", "kerning"]),
      ),
    ],
    toDOM(mark) {
      const { spacing, position, scale, kerning } = markAttrs<"characterSpacing">(mark);
      const css: string[] = [];
      // Twips become pixels: 20 are one point, written as 1.33px. Zero and null write nothing.
      if (spacing) css.push(`letter-spacing: ${formatPx(twipsToPixels(spacing))}`);
      if (position) css.push(`vertical-align: ${formatPx(halfPointsToPixels(position))}`);
      // A scale of 100 is the natural width and is treated like none; 80 gives scaleX(0.8). The
      // inline-block is needed because a transform has no effect on an inline box.
      const isScaled = scale !== null && scale !== 100;
      if (isScaled) css.push(`transform: scaleX(${scale / 100})`, "display: inline-block");
      // ProseMirror leaves out attributes that are null, so a spacing of 0 is not written and
      // reads back as unset. Kerning has no CSS here and lives on only in its data attribute.
      return [
        "span",
        {
          class: "docx-char-spacing",
          "data-spacing": spacing || null,
          "data-position": position || null,
          "data-scale": isScaled ? scale : null,
          "data-kerning": kerning,
          style: css.join("; ") || null,
        },
        0,
      ];
    },
  },
});

export const EmphasisMarkExtension = createMarkExtension({
  name: "emphasisMark",
  schemaMarkName: "emphasisMark",
  markSpec: {
    attrs: specAttrs<MarkAttrs["emphasisMark"]>({ type: "dot" }),
    parseDOM: [
      classRule("span.docx-emphasis-mark", ({ dataset }) => ({ type: dataset.emType || "dot" })),
    ],
    toDOM(mark) {
      const { type } = markAttrs<"emphasisMark">(mark);
      // Types missing from the map, such as dot and underDot, get a filled dot; underDot differs
      // only by its position below the text.
      const emphasis = EMPHASIS_STYLES.get(type) ?? "filled dot";
      const position = type === "underDot" ? "under right" : "over right";
      const style = [
        `text-emphasis: ${emphasis}`,
        `text-emphasis-position: ${position}`,
        `-webkit-text-emphasis: ${emphasis}`,
        `-webkit-text-emphasis-position: ${position}`,
      ].join("; ");
      return ["span", { class: "docx-emphasis-mark", "data-em-type": type, style }, 0];
    },
  },
});

/**
 * Read only when a mark is drawn, so it may stand below the extension that uses it.
 */
const EMPHASIS_STYLES = new Map([
  ["comma", "filled sesame"],
  ["circle", "filled circle"],
]);

/** A mark without attributes, told by the class of its element. */
const effectSpec = (className: string, style: string): MarkSpec => ({
  parseDOM: [classRule(`span.${className}`)],
  toDOM: () => ["span", { class: className, style }, 0],
});

/**
 * effectSpec is called while the module loads, so its definition has to stay above this and the
 * extensions that follow.
 */
export const EmbossExtension = createMarkExtension({
  name: "emboss",
  schemaMarkName: "emboss",
  markSpec: effectSpec("docx-emboss", `text-shadow: ${EMBOSS_SHADOW}`),
});

export const ImprintExtension = createMarkExtension({
  name: "imprint",
  schemaMarkName: "imprint",
  markSpec: effectSpec("docx-imprint", `text-shadow: ${IMPRINT_SHADOW}`),
});

export const TextShadowExtension = createMarkExtension({
  name: "textShadow",
  schemaMarkName: "textShadow",
  markSpec: effectSpec("docx-text-shadow", `text-shadow: ${TEXT_SHADOW}`),
});

/**
 * The fill is made transparent instead of the text colour, because the stroke is drawn in
 * currentColor and would vanish with it.
 */
export const TextOutlineExtension = createMarkExtension({
  name: "textOutline",
  schemaMarkName: "textOutline",
  markSpec: effectSpec(
    "docx-text-outline",
    "-webkit-text-stroke: 1px currentColor; -webkit-text-fill-color: transparent",
  ),
});
