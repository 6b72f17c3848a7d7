/*
 * Reads a style sheet into document defaults, latent style settings and a list of styles with
 * their inheritance resolved. Styles are collected one by one while the XML is being parsed, and
 * the defaults and latent settings are taken from the remaining tree afterwards. Only when all
 * styles are known are the basedOn chains followed, since a style may stand before its parent.
 * Another entry point gives the same styles as a map by id.
 */
import { anyFields, definedFields } from "../definedFields";
import type { ParagraphFormatting } from "../formatting";
import { mergeFields, mergeParagraphFormatting, mergeRunFormatting } from "../mergeFormatting";
import type {
  ConditionalTableStyle,
  DocumentDefaults,
  Style,
  StyleDefinitions,
} from "../styleDefinitions";
import type { Theme } from "../theme";
import { parseRunProperties, parseStyleParagraphProperties } from "./parseFormatting";
import {
  parseStyleTableCellProperties,
  parseStyleTableProperties,
  parseStyleTableRowProperties,
} from "./parseStyleTableProperties";
import {
  integerAttribute,
  integerValue,
  onOffAttribute,
  onOffValue,
  propertyReader,
  textAttribute,
  textValue,
} from "./readProperties";
import { findChild, findChildren, getAttribute, parseXmlDocument, type XmlElement } from "./xml";

/** By style id, each with what it inherits already merged in. */
export type StyleMap = ReadonlyMap<string, Style>;

/**
 * Without a root element the list of styles is empty, whatever the callback has collected until
 * then.
 */
export function parseStyleDefinitions(
  stylesXml: string,
  theme: Theme | undefined,
): StyleDefinitions {
  const styles: Style[] = [];
  // Each is read as soon as it ends and then let go: every book waits for some hundred of them.
  const root = parseXmlDocument(stylesXml, (element) => {
    // Only a child of the root counts: its parent is the root, whose own parent is null. A style
    // element deeper down is ignored.
    const isStyle = element.localName === "style" && element.parent?.parent === null;
    if (isStyle) styles.push(parseStyle(element, theme));
    // True lets the element go, so styles cannot be looked up under the root later; the array is
    // their only source.
    return isStyle;
  });
  return definedFields<StyleDefinitions>({
    docDefaults: parseDocDefaults(findChild(root, "docDefaults"), theme),
    latentStyles: parseLatentStyles(findChild(root, "latentStyles")),
    styles: root ? [...resolveStyles(styles).values()] : [],
  });
}

export const parseStyles = (stylesXml: string, theme: Theme | undefined): StyleMap =>
  byId(parseStyleDefinitions(stylesXml, theme).styles);

/**
 * With a duplicate id the last style wins but stays at the position of the first, as a Map keeps
 * the place of a key that is set again.
 */
const byId = (styles: readonly Style[]) => new Map(styles.map((style) => [style.styleId, style]));

/**
 * Styles without an id are dropped, as nothing could refer to them.
 */
function resolveStyles(read: readonly Style[]): StyleMap {
  const styles = byId(read.filter(({ styleId }) => styleId));
  // Replacing the value of an existing key while looping adds no entry, so each style is visited
  // once. A parent may be resolved already or not; both work, because a resolved style keeps its
  // basedOn and the chain is walked in full each time.
  for (const [styleId, style] of styles) {
    styles.set(styleId, resolveStyleInheritance(style, styles));
  }
  return styles;
}

/**
 * Shared by whole styles and the conditional parts of table styles, so an entry added here is read
 * in both. The constant assertion keeps each pair a tuple with a literal field name, which the
 * typed readers need.
 */
const FORMATTING = {
  pPr: ["pPr", parseStyleParagraphProperties],
  rPr: ["rPr", parseRunProperties],
  tblPr: ["tblPr", parseStyleTableProperties],
  trPr: ["trPr", parseStyleTableRowProperties],
  tcPr: ["tcPr", parseStyleTableCellProperties],
} as const;

/**
 * The id and the type are missing here because they are attributes of the style element, which
 * parseStyle reads itself.
 */
const parseStyleChildren = propertyReader<Omit<Style, "styleId" | "type">>({
  name: ["name", textValue],
  basedOn: ["basedOn", textValue],
  next: ["next", textValue],
  link: ["link", textValue],
  uiPriority: ["uiPriority", integerValue],
  hidden: ["hidden", onOffValue],
  semiHidden: ["semiHidden", onOffValue],
  unhideWhenUsed: ["unhideWhenUsed", onOffValue],
  qFormat: ["qFormat", onOffValue],
  personal: ["personal", onOffValue],
  ...FORMATTING,
});
const parseConditionalFormatting = propertyReader<Omit<ConditionalTableStyle, "type">>(FORMATTING);

/** One style with its own properties only. */
export function parseStyle(element: XmlElement, theme: Theme | undefined): Style {
  // Without any conditional part the field stays undefined; if there are parts but none has a
  // type, it is an empty array.
  const conditionalParts = findChildren(element, "tblStylePr");
  return definedFields<Style>({
    styleId: getAttribute(element, "w", "styleId") ?? "",
    type: getAttribute(element, "w", "type") ?? "paragraph",
    default: onOffAttribute(element, "default"),
    ...parseStyleChildren(element, theme),
    tblStylePr:
      conditionalParts.length > 0
        ? conditionalParts.flatMap((part) => parseConditionalPart(part, theme) ?? [])
        : undefined,
  });
}

/**
 * A part without a type cannot be assigned to any region of the table, so it gives undefined and
 * the caller leaves it out.
 */
function parseConditionalPart(
  element: XmlElement,
  theme: Theme | undefined,
): ConditionalTableStyle | undefined {
  const type = textAttribute(element, "type");
  return type ? { type, ...parseConditionalFormatting(element, theme) } : undefined;
}

export const parseDocDefaults = (
  docDefaults: XmlElement | undefined,
  theme: Theme | undefined,
): DocumentDefaults | undefined =>
  anyFields<DocumentDefaults>({
    rPr: parseRunProperties(findChild(findChild(docDefaults, "rPrDefault"), "rPr"), theme),
    pPr: parseStyleParagraphProperties(
      findChild(findChild(docDefaults, "pPrDefault"), "pPr"),
      theme,
    ),
  });

function parseLatentStyles(
  element: XmlElement | undefined,
): StyleDefinitions["latentStyles"] | undefined {
  if (!element) return undefined;
  // Only "1" is on, so the four flags are booleans even when absent, whereas the two numbers may
  // be undefined.
  const isOne = (name: string) => textAttribute(element, name) === "1";
  return definedFields({
    defLockedState: isOne("defLockedState"),
    defSemiHidden: isOne("defSemiHidden"),
    defUnhideWhenUsed: isOne("defUnhideWhenUsed"),
    defQFormat: isOne("defQFormat"),
    defUIPriority: integerAttribute(element, "defUIPriority"),
    count: integerAttribute(element, "count"),
  });
}

/**
 * The style with what it inherits merged in. Only formatting is inherited, table formatting only by
 * table styles. A style that is its own ancestor, or whose ancestor is missing, ends the chain.
 */
export function resolveStyleInheritance(
  style: Style,
  styles: StyleMap,
  visited = new Set<string>(),
): Style {
  // The set is shared along one chain. For A based on B based on A, the second meeting with A
  // returns it unmerged, which ends the recursion. A caller that resolves several styles needs a
  // fresh set for each.
  if (visited.has(style.styleId)) return style;
  visited.add(style.styleId);
  const parent = styles.get(style.basedOn ?? "");
  if (!parent) return style;

  // The parent is resolved first, so that formatting is merged from the far end of the chain
  // towards this style and the nearest one wins.
  const inherited = resolveStyleInheritance(parent, styles, visited);
  const { numPr } = style.pPr ?? {};
  // Looks at the style's own list only, not an inherited one. A numId of 0 means no list, so the
  // inherited indents stay; a style that gives just a level still counts as being in a list.
  const isInList = numPr !== undefined && numPr.numId !== 0;
  const resolved = {
    ...style,
    pPr: mergeParagraphFormatting(
      isInList ? withoutListIndents(inherited.pPr) : inherited.pPr,
      style.pPr,
    ),
    rPr: mergeRunFormatting(inherited.rPr, style.rPr),
  };
  // Other types take no table formatting from below, though what they state themselves stays
  // through the spread above.
  if (style.type !== "table") return definedFields<Style>(resolved);
  // Fields are replaced whole, so own borders hide all inherited ones. The conditional parts
  // remain those of the style itself.
  return definedFields<Style>({
    ...resolved,
    tblPr: mergeFields(inherited.tblPr, style.tblPr),
    trPr: mergeFields(inherited.trPr, style.trPr),
    tcPr: mergeFields(inherited.tcPr, style.tcPr),
  });
}

/** A list in a style gives its own indents, which hide those of the styles below. */
function withoutListIndents(pPr: ParagraphFormatting | undefined): ParagraphFormatting {
  // The right indent is not among those removed and is still inherited, like all other paragraph
  // formatting.
  const { indentLeft, indentFirstLine, hangingIndent, ...others } = pPr ?? {};
  return others;
}
