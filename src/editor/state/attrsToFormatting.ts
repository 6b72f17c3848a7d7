/*
 * Turns the attributes of a paragraph node back into the formatting that is stored, keeping what
 * was read wherever the author changed nothing. The main function picks one of three ways. With
 * the attributes as loaded and the same style, the differences are applied to the stored
 * formatting. With another style, the paragraph is compared with a plain one of that style. With
 * nothing to compare, the stored formatting is updated in a few fields, or built from the
 * attributes alone.
 */
import { anyFields, definedFields } from "../../model/definedFields";
import type { ParagraphFormatting } from "../../model/formatting";
import { formattingEquals } from "../../model/formattingEquals";
import type { ParagraphAttrs } from "../schema/nodeAttrs";
import { followChanges } from "./followChanges";
import { paragraphFormattingToAttrs } from "./paragraphToNode";
import { setFields } from "./setFields";
import type { StyleResolver } from "./styleResolver";

/**
 * The formatting of a paragraph. `loaded` are the attributes that it was shown with at first: what
 * the author changed since follows the node, and all else is as read.
 */
export function paragraphAttrsToFormatting(
  attrs: ParagraphAttrs,
  resolver?: StyleResolver,
  loaded = attrsOfStored(attrs, resolver),
): ParagraphFormatting | undefined {
  // The same object means an untouched paragraph, so its formatting goes back exactly as read.
  if (loaded === attrs) return loaded._originalFormatting ?? undefined;
  if (loaded) {
    // Without a resolver a new style cannot be looked up, so even then the paragraph is only
    // compared with its loaded attributes.
    return attrs.styleId === loaded.styleId || !resolver
      ? updateFormatting(attrs, loaded, resolver)
      : restyleFormatting(attrs, loaded, resolver);
  }
  // Nothing was loaded, and either the resolver or the stored formatting is missing.
  const stored = attrs._originalFormatting;
  return stored ? updateStored(stored, attrs) : formattingOf(attrs);
}

/** For a paragraph that was pasted and still holds its formatting as read. */
const attrsOfStored = (
  { _originalFormatting: formatting }: ParagraphAttrs,
  resolver: StyleResolver | undefined,
) =>
  formatting && resolver
    ? paragraphFormattingToAttrs({ type: "paragraph", content: [], formatting }, resolver)
    : undefined;

type LoadedAttrs = ReturnType<typeof paragraphFormattingToAttrs>;

function updateFormatting(
  attrs: ParagraphAttrs,
  loaded: LoadedAttrs,
  resolver: StyleResolver | undefined,
): ParagraphFormatting | undefined {
  const stored = loaded._originalFormatting ?? undefined;
  // A field that the author cleared cannot just be left out if the style sets it, as the style's
  // value would come back. These values say "off" instead.
  const off = switchedOff(resolver?.resolveParagraphStyle(attrs.styleId).paragraphFormatting);
  const updated = followChanges(stored, formattingOf(loaded) ?? {}, formattingOf(attrs) ?? {}, off);
  // The text formatting is compared apart, since formattingOf does not include it.
  const runProperties = followChanges(
    stored?.runProperties,
    loaded.defaultTextFormatting ?? {},
    attrs.defaultTextFormatting ?? {},
  );
  // Getting the same object back means that the text formatting has not changed, and nothing needs
  // to be merged.
  return runProperties === stored?.runProperties
    ? updated
    : anyFields<ParagraphFormatting>({ ...updated, runProperties });
}

/** A paragraph with another style only says what that style does not give it. */
function restyleFormatting(
  attrs: ParagraphAttrs,
  loaded: LoadedAttrs,
  resolver: StyleResolver,
): ParagraphFormatting | undefined {
  const formatting = definedFields({ styleId: attrs.styleId ?? undefined });
  // What a paragraph would show with the new style and nothing else. If the style gives 200 for
  // spaceAfter and the node has 200, nothing is written; if the node has 120, that is.
  const plain = paragraphFormattingToAttrs(
    { type: "paragraph", content: [], formatting },
    resolver,
  );
  const stored = Object.entries(loaded._originalFormatting ?? {});
  // Stored fields that the comparison does not cover, such as runProperties, would be lost without
  // this, so they are carried over.
  const unseen = Object.fromEntries(stored.filter(([field]) => !SHOWN_FIELDS.has(field)));
  return followChanges<ParagraphFormatting>(
    anyFields({ ...unseen, ...formatting }),
    formattingOf(plain) ?? {},
    formattingOf(attrs) ?? {},
    switchedOff(resolver.resolveParagraphStyle(attrs.styleId).paragraphFormatting),
  );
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
  // Only what the style sets needs switching off. A style with keepNext and a left border gives
  // keepNext false and a left border of style "none", and no other fields.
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
  // Both also decide about a companion field: without a line spacing its rule is dropped, and
  // without a first line indent so is the hanging flag.
  const { lineSpacing, indentFirstLine } = attrs;
  // Numbers pass as they are, so a spacing of 0 is still a statement, while an empty alignment or
  // style counts as not set.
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

/**
 * Must name the same fields as formattingOf. If one were missing here, a paragraph with a new
 * style would carry over its old stored value as if it were unseen.
 */
const SHOWN_FIELDS: ReadonlySet<string> = new Set([
  ...Object.keys(OFF),
  "styleId",
  "borders",
  "tabs",
]);

/** Without the styles nobody can tell what the author changed: these four follow the node. */
const updateStored = (stored: ParagraphFormatting, attrs: ParagraphAttrs) =>
  definedFields<ParagraphFormatting>({
    ...stored,
    alignment: attrs.alignment || undefined,
    styleId: attrs.styleId || undefined,
    pageBreakBefore: attrs.pageBreakBefore || undefined,
    numPr: formattingEquals(stored.numPr, attrs.numPr) ? stored.numPr : (attrs.numPr ?? undefined),
  });
