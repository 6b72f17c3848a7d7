import { definedFields } from "./definedFields";
import type {
  ColorValue,
  FontFamily,
  Mutable,
  ParagraphFormatting,
  TabStop,
  TextFormatting,
} from "./formatting";

/** Lays `source` over `target`, as a style lies over the one that it is based on. */
export function mergeParagraphFormatting(
  target: ParagraphFormatting | undefined,
  source: ParagraphFormatting | undefined,
): ParagraphFormatting | undefined {
  if (!source || !target) return source ?? target;
  const merged: Mutable<ParagraphFormatting> = { ...target, ...definedFields(source) };
  merged.runProperties = mergeRunFormatting(target.runProperties, source.runProperties);
  merged.borders = mergeFields(target.borders, source.borders);
  merged.numPr = mergeFields(target.numPr, source.numPr);
  merged.frame = mergeFields(target.frame, source.frame);
  merged.tabs = mergeTabStops(target.tabs, source.tabs);
  // A first-line indent of one's own is no longer the hanging one below it.
  if (source.indentFirstLine !== undefined) merged.hangingIndent = source.hangingIndent;
  return definedFields(merged);
}

/** The stops of a style hold in its paragraphs too, until one of them clears or replaces a stop. */
export function mergeTabStops(
  target: ParagraphFormatting["tabs"],
  source: ParagraphFormatting["tabs"],
): ParagraphFormatting["tabs"] {
  if (!source || !target) return source ?? target;
  const isReplaced = ({ position }: TabStop) => source.some((stop) => stop.position === position);
  const kept = target.filter((stop) => !isReplaced(stop));
  return [...kept, ...source].sort((a, b) => a.position - b.position);
}

/** The same for character formatting: colours, fonts, underlines and shadings merge field by field. */
export function mergeRunFormatting(
  target: TextFormatting | undefined,
  source: TextFormatting | undefined,
): TextFormatting | undefined {
  if (!source || !target) return source ?? target;
  const merged: Mutable<TextFormatting> = { ...target, ...definedFields(source) };
  merged.color = mergeColors(target.color, source.color);
  merged.fontFamily = mergeFonts(target.fontFamily, source.fontFamily);
  merged.underline = mergeFields(target.underline, source.underline);
  merged.shading = mergeFields(target.shading, source.shading);
  return definedFields(merged);
}

/** A font by its name takes the place of one from the theme, which would go first beside it. */
export function mergeFonts(
  target: FontFamily | undefined,
  source: FontFamily | undefined,
): FontFamily | undefined {
  if (!source || !target) return source ?? target;
  const { asciiTheme, hAnsiTheme, eastAsiaTheme, csTheme, ...names } = target;
  return definedFields<FontFamily>({
    ...names,
    asciiTheme: source.ascii ? undefined : asciiTheme,
    hAnsiTheme: source.hAnsi ? undefined : hAnsiTheme,
    eastAsiaTheme: source.eastAsia ? undefined : eastAsiaTheme,
    csTheme: source.cs ? undefined : csTheme,
    ...definedFields(source),
  });
}

/** Only a tint or shade goes with the colour below; a colour of one's own hides it. */
function mergeColors(
  target: ColorValue | undefined,
  source: ColorValue | undefined,
): ColorValue | undefined {
  const isWhole = source?.rgb || source?.auto || source?.themeColor;
  return isWhole ? source : mergeFields(target, source);
}

/** Lays one record over another, field by field and one level deep. */
export const mergeFields = <Fields extends object>(
  target: Fields | undefined,
  source: Fields | undefined,
): Fields | undefined =>
  target && source ? { ...target, ...definedFields(source) } : (source ?? target);
