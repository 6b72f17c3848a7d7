import { anyFields, definedFields } from "../../../model/definedFields";
import type {
  ColorValue,
  FontFamily,
  ParagraphFormatting,
  TextFormatting,
} from "../../../model/formatting";
import {
  mergeFonts,
  mergeParagraphFormatting,
  mergeRunFormatting,
} from "../../../model/mergeFormatting";
import { remember } from "../../../model/remember";
import type { DocumentDefaults, Style, StyleDefinitions } from "../../../model/styleDefinitions";
import { LOOK_OFF } from "./lookOff";

export type ResolvedStyle = Readonly<{
  paragraphFormatting?: ParagraphFormatting;
  runFormatting?: TextFormatting;
}>;

/** Answers what the styles of one document give. What a style inherits is already part of it. */
export class StyleResolver {
  private readonly stylesById = new Map<string, Style>();
  private readonly docDefaults: DocumentDefaults | undefined;
  private readonly defaultParagraphStyle: Style | undefined;
  private readonly resolvedParagraphStyles = new Map<Style | undefined, ResolvedStyle>();

  constructor(definitions?: StyleDefinitions) {
    for (const style of definitions?.styles ?? []) {
      if (style.styleId) this.stylesById.set(style.styleId, style);
    }
    this.docDefaults = definitions?.docDefaults;
    this.defaultParagraphStyle = this.findDefaultStyle("paragraph") ?? this.getStyle("Normal");
  }

  getStyle(styleId: string): Style | undefined {
    return this.stylesById.get(styleId);
  }

  hasStyle(styleId: string): boolean {
    return this.stylesById.has(styleId);
  }

  getDocDefaults(): DocumentDefaults | undefined {
    return this.docDefaults;
  }

  getDefaultParagraphStyle(): Style | undefined {
    return this.defaultParagraphStyle;
  }

  /** The paragraph styles to offer, in display order. */
  getParagraphStyles(): Style[] {
    return this.visibleStyles("paragraph");
  }

  getTableStyles(): Style[] {
    return this.visibleStyles("table");
  }

  /** The document's defaults under the style; an unknown id stands for the default style. */
  resolveParagraphStyle(styleId?: string | null): ResolvedStyle {
    const style = this.stylesById.get(styleId ?? "") ?? this.defaultParagraphStyle;
    let resolved = this.resolvedParagraphStyles.get(style);
    if (!resolved) {
      resolved = definedFields<ResolvedStyle>({
        paragraphFormatting: mergeParagraphFormatting(this.docDefaults?.pPr, style?.pPr),
        runFormatting: mergeRunFormatting(this.docDefaults?.rPr, style?.rPr),
      });
      this.resolvedParagraphStyles.set(style, resolved);
    }
    return resolved;
  }

  /** The document's defaults under the run properties of the style. */
  resolveRunStyle(styleId?: string | null): TextFormatting | undefined {
    const own = this.stylesById.get(styleId ?? "")?.rPr;
    return anyFields(mergeRunFormatting(this.docDefaults?.rPr, own) ?? {});
  }

  /** Only what the style itself says, to be laid over the formatting of a paragraph. */
  getRunStyleOwnProperties(styleId?: string | null): TextFormatting | undefined {
    return anyFields(this.stylesById.get(styleId ?? "")?.rPr ?? {});
  }

  private findDefaultStyle(type: string): Style | undefined {
    return [...this.stylesById.values()].find((style) => style.type === type && style.default);
  }

  private visibleStyles(type: string): Style[] {
    return [...this.stylesById.values()]
      .filter((style) => style.type === type && !style.hidden && !style.semiHidden)
      .sort((a, b) => priority(a) - priority(b) || displayName(a).localeCompare(displayName(b)));
  }
}

const UNLISTED_PRIORITY = 99;
const priority = (style: Style) => style.uiPriority ?? UNLISTED_PRIORITY;
const displayName = (style: Style) => style.name ?? style.styleId;

export const createStyleResolver = (definitions?: StyleDefinitions) =>
  new StyleResolver(definitions);

/** The one resolver of the definitions, so that what it answers can be compared by identity. */
export const resolverOf = remember((definitions: StyleDefinitions) =>
  createStyleResolver(definitions),
);

/** The formatting with its character style, and the document's defaults, beneath its own values. */
export function resolveTextFormatting(
  formatting: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
): TextFormatting | undefined {
  if (!formatting?.styleId || !resolver) return formatting;
  return mergeTextFormatting(resolver.resolveRunStyle(formatting.styleId), formatting);
}

// Colours and fonts follow rules of their own, and the others don't show.
const { color, fontFamily, shading, boldCs, italicCs, fontSizeCs, ...OVERLAID } = LOOK_OFF;
const OVERLAID_FIELDS = Object.keys(OVERLAID) as (keyof typeof OVERLAID)[];

/**
 * Lays the formatting of a run over what it inherits. Unlike the merging of styles it takes nested
 * records whole, and only the fields that the editor shows.
 */
export function mergeTextFormatting(
  base: TextFormatting | undefined,
  overlay: TextFormatting | undefined,
): TextFormatting | undefined {
  if (!base || !overlay) return overlay ?? base;
  const merged: Record<string, unknown> = { ...base };
  for (const field of OVERLAID_FIELDS) {
    if (overlay[field] !== undefined) merged[field] = overlay[field];
  }
  const { color, fontFamily } = overlay;
  if (color && !isPlainAutomatic(color)) merged.color = color;
  if (fontFamily) {
    // A font for other scripts alone leaves Latin text as it is.
    merged.fontFamily = hasLatinFont(fontFamily)
      ? fontFamily
      : mergeFonts(base.fontFamily, fontFamily);
  }
  return merged;
}

const hasLatinFont = ({ ascii, hAnsi, asciiTheme, hAnsiTheme }: FontFamily) =>
  (ascii ?? hAnsi ?? asciiTheme ?? hAnsiTheme) !== undefined;

/** Automatic and nothing else: says no more than that no colour was chosen. */
const isPlainAutomatic = (color: ColorValue) =>
  color.auto && !color.rgb && !color.themeColor && !color.themeTint && !color.themeShade;
