import { anyFields, definedFields } from "../../../model/definedFields";
import type { ParagraphFormatting, TabStop } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { setFields } from "../../schema/base/setFields";
import { STYLE_ATTRS, STYLE_OFF, type StyleAttr } from "../../schema/base/styleAttrs";
import { isListItem, WITHOUT_INDENT } from "../../schema/paragraphs/listItems";
import { followChanges } from "./followChanges";
import { paragraphFormattingToAttrs } from "./paragraphToNode";
import type { StyleResolver } from "./styleResolver";

/**
 * The formatting of a paragraph. `loaded` are the attributes that it was shown with at first: what
 * the author changed since follows the node, and all else is as read.
 */
export function paragraphAttrsToFormatting(
  attrs: ParagraphAttrs,
  resolver?: StyleResolver,
  loaded?: ParagraphAttrs,
): ParagraphFormatting | undefined {
  if (loaded === attrs) return loaded._originalFormatting ?? undefined;
  const stored = (loaded ?? attrs)._originalFormatting ?? undefined;
  if (!loaded && !resolver) return stored ? updateStored(stored, attrs) : formattingOf(attrs);

  const styled = anyFields<ParagraphFormatting>({ styleId: attrs.styleId || undefined });
  const style = resolver?.resolveParagraphStyle(attrs.styleId).paragraphFormatting;
  // An item without indents of its own has those of its list, also where the style has others.
  const off = switchedOff(isListItem(attrs) ? withoutIndents(style) : style);
  const given = attrsOf(styled, resolver);
  // To an item of another list than the style's, that list gives indents before the style does.
  const isInOwnList = isListItem(attrs) && !formattingEquals(attrs.numPr, given.numPr);
  const ofList = isInOwnList ? WITHOUT_INDENT : {};
  if (!loaded && !stored) {
    // What a new paragraph does not say is up to its style, unless it knows what that gives. But behind a
    // chapter's title it is written on the same page, also where the style of titles begins a new one, and
    // without the rule below that; and below a table it is no item.
    const { pageBreakBefore, numPr, borders } = off;
    const known = attrs._styleFormatting ? off : { pageBreakBefore, numPr, borders };
    return followAttrs(styled, { ...given, ...ofList }, attrs, known);
  }
  const shown = loaded ?? attrsOf(stored, resolver);
  if (!resolver || attrs.styleId === shown.styleId) return followAttrs(stored, shown, attrs, off);

  // Of what an applied style gives, only that counts which is different now.
  const before = Object.fromEntries(STYLE_ATTRS.map((name) => [name, given[name]]));
  const own = Object.entries(stored ?? {}).filter(([field]) => !(field in before));
  const unchanged = { ...shown, ...before, ...ofList };
  return followAttrs(Object.fromEntries(own), unchanged, attrs, off);
}

type ShownAttrs = ReturnType<typeof paragraphFormattingToAttrs>;

/** How a paragraph with this formatting is shown. */
const attrsOf = (formatting: ParagraphFormatting | undefined, resolver?: StyleResolver) =>
  paragraphFormattingToAttrs({ type: "paragraph", content: [], formatting }, resolver);

/** `formatting` with the changes between the two sets of attributes. */
function followAttrs(
  formatting: ParagraphFormatting | undefined,
  before: ShownAttrs,
  after: ShownAttrs,
  off?: ParagraphFormatting,
): ParagraphFormatting | undefined {
  const old = formattingOf(before) ?? {};
  const { indentFirstLine, hangingIndent, lineSpacing, lineSpacingRule } = after;
  const isNewFirstLine =
    indentFirstLine !== null &&
    (indentFirstLine !== before.indentFirstLine || hangingIndent !== before.hangingIndent);
  const isNewLineSpacing =
    lineSpacing !== null &&
    (lineSpacing !== before.lineSpacing || lineSpacingRule !== before.lineSpacingRule);
  const updated = followChanges(
    formatting,
    // An indent and whether it hangs are one value, and so are spacing and its rule: both change together.
    {
      ...old,
      ...(isNewFirstLine && { indentFirstLine: undefined, hangingIndent: !hangingIndent }),
      ...(isNewLineSpacing && { lineSpacing: undefined, lineSpacingRule: undefined }),
    },
    { ...formattingOf(after), tabs: withClearedTabs(after.tabs, before.tabs, off?.tabs) },
    off,
  );
  const runProperties = followChanges(
    formatting?.runProperties,
    before.defaultTextFormatting ?? {},
    after.defaultTextFormatting ?? {},
  );
  return runProperties === formatting?.runProperties
    ? updated
    : anyFields<ParagraphFormatting>({ ...updated, runProperties });
}

/** A stop that the style gives stays in force until the paragraph clears it; `clears` do that for all. */
function withClearedTabs(
  tabs: ParagraphAttrs["tabs"],
  before: ParagraphAttrs["tabs"],
  clears: readonly TabStop[] = [],
): readonly TabStop[] | undefined {
  if (!tabs) return undefined;
  const isIn = (stops: ParagraphAttrs["tabs"], { position }: TabStop) =>
    stops?.some((stop) => stop.position === position) ?? false;
  const removed = clears.filter((stop) => isIn(before, stop) && !isIn(tabs, stop));
  return removed.length === 0
    ? tabs
    : [...tabs, ...removed].sort((a, b) => a.position - b.position);
}

const withoutIndents = ({
  indentLeft,
  indentFirstLine,
  hangingIndent,
  ...others
}: ParagraphFormatting = {}): ParagraphFormatting => others;

export function switchedOff(style: ParagraphFormatting = {}): ParagraphFormatting {
  const off = Object.entries(STYLE_OFF).filter(([field]) => field in style);
  const borders = Object.keys(style.borders ?? {}).map((side) => [side, { style: "none" }]);
  return definedFields<ParagraphFormatting>({
    ...Object.fromEntries(off),
    borders: style.borders && Object.fromEntries(borders),
    tabs: style.tabs?.map((tab) => ({ ...tab, alignment: "clear" })),
  });
}

/** What the attributes say; undefined when they say nothing. */
function formattingOf(attrs: Omit<ParagraphAttrs, "bookmarks">): ParagraphFormatting | undefined {
  const { lineSpacing, indentFirstLine } = attrs;
  // Written out, since it runs for every paragraph when a whole book is changed.
  return anyFields<ParagraphFormatting>(
    setFields<Pick<ParagraphAttrs, StyleAttr | "styleId">>({
      alignment: attrs.alignment || null,
      spaceBefore: attrs.spaceBefore,
      spaceAfter: attrs.spaceAfter,
      lineSpacing,
      lineSpacingRule: lineSpacing === null ? null : attrs.lineSpacingRule,
      indentLeft: attrs.indentLeft,
      indentRight: attrs.indentRight,
      indentFirstLine,
      hangingIndent: indentFirstLine === null ? null : attrs.hangingIndent || null,
      numPr: attrs.numPr,
      styleId: attrs.styleId || null,
      borders: attrs.borders,
      shading: attrs.shading,
      tabs: attrs.tabs,
      pageBreakBefore: attrs.pageBreakBefore,
      keepNext: attrs.keepNext,
      keepLines: attrs.keepLines,
      contextualSpacing: attrs.contextualSpacing,
      outlineLevel: attrs.outlineLevel,
    }),
  );
}

/** Without the styles nobody can tell what the author changed: these four follow the node. */
const updateStored = (stored: ParagraphFormatting, attrs: ParagraphAttrs) =>
  definedFields<ParagraphFormatting>({
    ...stored,
    alignment: attrs.alignment || undefined,
    styleId: attrs.styleId || undefined,
    pageBreakBefore: attrs.pageBreakBefore || undefined,
    numPr: formattingEquals(stored.numPr, attrs.numPr) ? stored.numPr : (attrs.numPr ?? undefined),
  });
