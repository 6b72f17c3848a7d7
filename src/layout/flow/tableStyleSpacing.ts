import type { ParagraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { resolverOf } from "../../editor/state/convert/styleResolver";
import type { FlowOptions } from "./flowOptions";

const SPACING_ATTRS = ["spaceBefore", "spaceAfter", "lineSpacing", "lineSpacingRule"] as const;

/**
 * The attributes of a paragraph in a table whose style speaks of spacing. It comes before the
 * document's defaults, which the attributes hold, but behind all that the paragraph says itself.
 */
export function withTableSpacing(
  attrs: ParagraphAttrs,
  { styles, tableStyleId }: FlowOptions,
): ParagraphAttrs {
  const resolver = styles && resolverOf(styles);
  const ofTable = resolver?.getStyle(tableStyleId ?? "")?.pPr;
  if (!ofTable) return attrs;
  const style = resolver.getStyle(attrs.styleId ?? "") ?? resolver.getDefaultParagraphStyle();
  const own = { ...style?.pPr, ...attrs._originalFormatting };
  const spacing = SPACING_ATTRS.filter((name) => {
    const isAsRead = attrs[name] === (attrs._styleFormatting?.[name] ?? null);
    return isAsRead && own[name] === undefined && ofTable[name] !== undefined;
  }).map((name) => [name, ofTable[name]]);
  return spacing.length > 0 ? { ...attrs, ...Object.fromEntries(spacing) } : attrs;
}
