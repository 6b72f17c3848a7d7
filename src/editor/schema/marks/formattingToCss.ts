/*
 * Turns the formatting of runs, paragraphs and borders into CSS. textToStyle and paragraphToStyle
 * each fill a fresh CssStyle object, taking colours, fonts and lengths through the model's helpers
 * and sharing resolveShadingFill for the background. Formatting that is missing gives an empty
 * style, and a property that is not asked for is left out, so that it can still be inherited.
 * Later assignments override earlier ones or deliberately give way to them, so the order of the
 * steps matters. toCssText then writes such an object as the text of a style attribute.
 */
import { resolveColor, resolveHighlightToCss, resolveShadingColor } from "../../../model/colors";
import type {
  BorderSpec,
  ParagraphFormatting,
  ShadingProperties,
  TextFormatting,
} from "../../../model/formatting";
import type { Theme } from "../../../model/theme";
import {
  eighthsToPixels,
  formatPx,
  halfPointsToPixels,
  halfPointsToPoints,
  twipsToPixels,
} from "../../../model/units";
import { resolveFontFamily } from "./fontMapping";

/** CSS properties in camel case, in the order in which they were set. */
export type CssStyle = Record<string, string>;

export const EMBOSS_SHADOW = "1px 1px 1px rgba(255,255,255,0.5), -1px -1px 1px rgba(0,0,0,0.3)";
export const IMPRINT_SHADOW = "-1px -1px 1px rgba(255,255,255,0.5), 1px 1px 1px rgba(0,0,0,0.3)";
export const TEXT_SHADOW = "1px 1px 2px rgba(0,0,0,0.3)";

/** The style of a run. */
export function textToStyle(
  formatting: TextFormatting | null | undefined,
  theme?: Theme | null,
): CssStyle {
  const style: CssStyle = {};
  if (!formatting) return style;

  // A run can name a font for each kind of script, but the style takes one font for the whole run:
  // the first name that is neither missing nor empty, in this order.
  const { ascii, hAnsi, eastAsia, cs } = formatting.fontFamily ?? {};
  const fontName = ascii || hAnsi || eastAsia || cs;
  if (fontName) style.fontFamily = resolveFontFamily(fontName).cssFallback;
  if (formatting.fontSize !== undefined) {
    style.fontSize = `${halfPointsToPoints(formatting.fontSize)}pt`;
  }
  if (formatting.bold) style.fontWeight = "bold";
  if (formatting.italic) style.fontStyle = "italic";
  if (formatting.color) style.color = resolveColor(formatting.color, theme);

  // A highlight hides the shading altogether. With "none" or no highlight the shading decides, and
  // its "" leaves the background unset.
  const background =
    formatting.highlight && formatting.highlight !== "none"
      ? resolveHighlightToCss(formatting.highlight)
      : resolveShadingFill(formatting.shading, theme);
  if (background) style.backgroundColor = background;
  Object.assign(style, textDecoration(formatting, theme));

  if (formatting.vertAlign === "superscript" || formatting.vertAlign === "subscript") {
    style.verticalAlign = formatting.vertAlign === "superscript" ? "super" : "sub";
    // Only a run without a size of its own is made smaller here, which is why this must come after
    // fontSize has been set.
    style.fontSize ??= "0.83em";
  }
  if (formatting.position) {
    style.position = "relative";
    // CSS counts top downwards, so the sign is turned: a positive position raises the text and a
    // negative one lowers it.
    style.top = formatPx(-halfPointsToPixels(formatting.position));
  }
  if (formatting.allCaps) style.textTransform = "uppercase";
  else if (formatting.smallCaps) style.fontVariant = "small-caps";
  if (formatting.spacing) style.letterSpacing = formatPx(twipsToPixels(formatting.spacing));
  // A scale of 150 becomes scaleX(1.5). Browsers do not transform plain inline boxes, hence the
  // inline-block.
  if (formatting.scale !== undefined && formatting.scale !== 100) {
    style.transform = `scaleX(${formatting.scale / 100})`;
    style.display = "inline-block";
  }
  // Must follow the scale, whose inline-block would otherwise make hidden text visible again.
  if (formatting.hidden) style.display = "none";

  if (formatting.imprint) style.textShadow = IMPRINT_SHADOW;
  else if (formatting.emboss) style.textShadow = EMBOSS_SHADOW;
  // The transparent fill leaves just the stroke to be seen. currentColor still follows the run's
  // colour, because the fill is changed and not the color property.
  if (formatting.outline) {
    style.WebkitTextStroke = "1px currentColor";
    style.WebkitTextFillColor = "transparent";
  }
  // An imprint or emboss has already taken textShadow, and it wins over the plain shadow.
  if (formatting.shadow) style.textShadow ??= TEXT_SHADOW;
  if (formatting.rtl) style.direction = "rtl";
  return style;
}

/**
 * Underline and strike share one CSS property, so they are joined here: a run with both gets
 * "underline line-through". Setting them one after the other would lose the first. The line's
 * style and colour come from the underline alone, and CSS applies them to both lines.
 */
function textDecoration(formatting: TextFormatting, theme?: Theme | null): CssStyle {
  const underline = formatting.underline?.style === "none" ? undefined : formatting.underline;
  const isStruck = formatting.strike || formatting.doubleStrike;
  if (!underline && !isStruck) return {};

  const style: CssStyle = {
    textDecoration: [underline && "underline", isStruck && "line-through"]
      .filter(Boolean)
      .join(" "),
  };
  const lineStyle = mapUnderlineStyle(underline?.style);
  if (lineStyle !== "solid") style.textDecorationStyle = lineStyle;
  if (underline?.color) style.textDecorationColor = resolveColor(underline.color, theme);
  return style;
}

/** The style of a paragraph. */
export function paragraphToStyle(
  formatting: ParagraphFormatting | null | undefined,
  theme?: Theme | null,
): CssStyle {
  const style: CssStyle = {};
  if (!formatting) return style;
  // Zero is written too, as "no space" differs from "not given" and must override a margin from
  // elsewhere.
  const setLength = (property: string, twips: number | undefined) => {
    if (twips !== undefined) style[property] = formatPx(twipsToPixels(twips));
  };

  if (formatting.alignment) style.textAlign = mapAlignment(formatting.alignment);
  setLength("marginTop", formatting.spaceBefore);
  setLength("marginBottom", formatting.spaceAfter);
  if (formatting.lineSpacing && formatting.lineSpacing > 0) {
    const { lineSpacing, lineSpacingRule } = formatting;
    if (lineSpacingRule === "atLeast") setLength("minHeight", lineSpacing);
    if (lineSpacingRule === "atLeast" || lineSpacingRule === "exact") {
      setLength("lineHeight", lineSpacing);
    } else {
      // A bare number is a factor of the font size, so 360 gives "1.5" and grows with the text,
      // unlike the fixed lengths above.
      style.lineHeight = String(lineSpacing / 240);
    }
  }
  setLength("marginLeft", formatting.indentLeft);
  setLength("marginRight", formatting.indentRight);
  const { indentFirstLine, hangingIndent } = formatting;
  // hangingIndent counts only as a switch; the distance is in indentFirstLine. With the switch on,
  // 360 and -360 both pull the first line out by 360 twips. Without a distance no textIndent is
  // set.
  setLength(
    "textIndent",
    indentFirstLine && hangingIndent ? -Math.abs(indentFirstLine) : indentFirstLine,
  );

  const { top, bottom, left, right } = formatting.borders ?? {};
  Object.assign(
    style,
    borderToStyle(top, "Top", theme),
    borderToStyle(bottom, "Bottom", theme),
    borderToStyle(left, "Left", theme),
    borderToStyle(right, "Right", theme),
  );
  const background = resolveShadingFill(formatting.shading, theme);
  if (background) style.backgroundColor = background;
  if (formatting.bidi) style.direction = "rtl";
  if (formatting.pageBreakBefore) style.pageBreakBefore = "always";
  if (formatting.keepNext) style.pageBreakAfter = "avoid";
  if (formatting.keepLines) style.pageBreakInside = "avoid";
  return style;
}

/** Width, style and colour of one side of a border; without a side they stand for all four. */
export function borderToStyle(
  border: BorderSpec | null | undefined,
  side: "Top" | "Bottom" | "Left" | "Right" | "" = "",
  theme?: Theme | null,
): CssStyle {
  // An empty object adds nothing when it is merged, so the sides without a line leave no trace in
  // a paragraph's style.
  if (!border || border.style === "none" || border.style === "nil") return {};
  // A line thinner than a pixel would vanish.
  const width = Math.max(1, border.size ? eighthsToPixels(border.size) : 1);
  return {
    [`border${side}Width`]: formatPx(width),
    [`border${side}Style`]: mapBorderStyle(border.style),
    [`border${side}Color`]: resolveColor(border.color, theme),
  };
}

/** The background colour that a shading gives; "" when there is none. */
export function resolveShadingFill(
  shading: ShadingProperties | null | undefined,
  theme?: Theme | null,
): string {
  if (!shading || shading.pattern === "nil") return "";
  const { fill, color, pattern = "" } = shading;
  // White and automatic fills count as no fill, and the pattern below gets its turn. A fill
  // without rgb, such as one that names a theme colour, passes this test.
  if (fill && !fill.auto && fill.rgb?.toUpperCase() !== "FFFFFF") {
    return resolveShadingColor(fill, theme);
  }
  // A pattern such as "pct20" is not mixed with the fill: its colour is used as a flat background.
  const showsPattern = pattern === "solid" || pattern.startsWith("pct");
  return showsPattern ? resolveShadingColor(color, theme) : "";
}

/**
 * Names that are not listed become "solid". A Map finds only its own entries, where a plain object
 * would also answer to inherited names such as "constructor".
 */
const UNDERLINE_STYLES = new Map(
  Object.entries({
    double: "double",
    dotted: "dotted",
    dottedHeavy: "dotted",
    dash: "dashed",
    dashedHeavy: "dashed",
    dashLong: "dashed",
    dashLongHeavy: "dashed",
    dotDash: "dashed",
    dashDotHeavy: "dashed",
    dotDotDash: "dashed",
    dashDotDotHeavy: "dashed",
    wave: "wavy",
    wavyHeavy: "wavy",
    wavyDouble: "wavy",
  }),
);
export const mapUnderlineStyle = (underlineStyle: string | undefined) =>
  UNDERLINE_STYLES.get(underlineStyle ?? "") ?? "solid";

const BORDER_STYLES = new Map(
  Object.entries({
    none: "none",
    nil: "none",
    double: "double",
    triple: "double",
    dotted: "dotted",
    dashed: "dashed",
    dashSmallGap: "dashed",
    threeDEmboss: "ridge",
    threeDEngrave: "groove",
    outset: "outset",
    inset: "inset",
  }),
);
export const mapBorderStyle = (borderStyle: string) => BORDER_STYLES.get(borderStyle) ?? "solid";

/** The text of a style attribute. */
export const toCssText = (style: CssStyle) =>
  Object.entries(style)
    .map(([property, value]) => `${toCssName(property)}: ${value}`)
    .join("; ");

/**
 * A leading capital gets its hyphen as well, as vendor prefixes need: WebkitTextStroke becomes
 * -webkit-text-stroke.
 */
const toCssName = (property: string) =>
  property.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

const TEXT_ALIGN = new Map(
  Object.entries({ center: "center", right: "right", both: "justify", distribute: "justify" }),
);

/** A paragraph's alignment in the file as a text-align of CSS. */
export const mapAlignment = (alignment: string | null | undefined) =>
  TEXT_ALIGN.get(alignment ?? "") ?? "left";
