import { anyFields, definedFields } from "../../model/definedFields";
import type { ParagraphFormatting } from "../../model/formatting";
import { formattingEquals } from "../../model/formattingEquals";
import { STYLE_ATTRS } from "../schema/applyStyle";
import type { ParagraphAttrs } from "../schema/nodeAttrs";
import { setFields } from "../schema/setFields";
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
  // What a new paragraph does not say is up to its style.
  if (!loaded && !stored) return followAttrs(styled, attrsOf(styled, resolver), attrs);
  const shown = loaded ?? attrsOf(stored, resolver);
  const off = switchedOff(resolver?.resolveParagraphStyle(attrs.styleId).paragraphFormatting);
  if (!resolver || attrs.styleId === shown.styleId) return followAttrs(stored, shown, attrs, off);

  // Of what an applied style gives, only that counts which is different now.
  const given = attrsOf(styled, resolver);
  const before = Object.fromEntries(GIVEN_BY_STYLE.map((name) => [name, given[name]]));
  const own = Object.entries(stored ?? {}).filter(([field]) => !(field in before));
  return followAttrs(Object.fromEntries(own), { ...shown, ...before }, attrs, off);
}

type ShownAttrs = ReturnType<typeof paragraphFormattingToAttrs>;

/** How a paragraph with this formatting is shown. */
const attrsOf = (formatting: ParagraphFormatting | undefined, resolver?: StyleResolver) =>
  paragraphFormattingToAttrs({ type: "paragraph", content: [], formatting }, resolver);

const GIVEN_BY_STYLE = [...STYLE_ATTRS, "hangingIndent"] as const;

/** `formatting` with the changes between the two sets of attributes. */
function followAttrs(
  formatting: ParagraphFormatting | undefined,
  before: ShownAttrs,
  after: ShownAttrs,
  off?: ParagraphFormatting,
): ParagraphFormatting | undefined {
  const updated = followChanges(
    formatting,
    formattingOf(before) ?? {},
    formattingOf(after) ?? {},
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

/** How a paragraph says that it does without what its style would give it. */
const OFF: ParagraphFormatting = {
  alignment: "left",
  spaceBefore: 0,
  spaceAfter: 0,
  lineSpacing: 240,
  lineSpacingRule: "auto",
  indentLeft: 0,
  indentRight: 0,
  indentFirstLine: 0,
  hangingIndent: false,
  numPr: { numId: 0 },
  shading: { pattern: "clear", fill: { auto: true } },
  pageBreakBefore: false,
  keepNext: false,
  keepLines: false,
  contextualSpacing: false,
  // The level of body text.
  outlineLevel: 9,
};

function switchedOff(style: ParagraphFormatting = {}): ParagraphFormatting {
  const off = Object.entries(OFF).filter(([field]) => field in style);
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
  return anyFields<ParagraphFormatting>(
    setFields({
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
