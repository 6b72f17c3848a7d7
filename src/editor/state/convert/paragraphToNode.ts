/*
 * Turns a paragraph of the model into a node of the editing document. Its content goes item by
 * item through `convertItem`, which hands each kind to its converter and notes in a shared set
 * which comment ranges are open, while `paragraphFormattingToAttrs` merges the paragraph's own
 * formatting with that of its style. For a very long paragraph `prepareParagraph` can be awaited
 * first; it leaves the converted runs in `preparedTexts`, where `convertModelParagraph` picks them
 * up if they still fit.
 */
import { Fragment, type Node } from "prosemirror-model";
import type { TextFormatting } from "../../../model/formatting";
import { mergeTabStops } from "../../../model/mergeFormatting";
import { isRun, kindOf, type Paragraph, type ParagraphContent } from "../../../model/paragraph";
import { pauseIfDue } from "../../../model/pauseIfDue";
import type { SectionStart } from "../../../model/section";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import {
  convertField,
  convertHyperlink,
  convertInlineSdt,
  convertMathEquation,
  convertRun,
  convertTrackedChange,
} from "./inlineToNodes";
import { markChangeOf } from "./openChanges";
import { mergeTextFormatting, resolveTextFormatting, type StyleResolver } from "./styleResolver";

/**
 * `extraFormatting` is what the paragraph's table says of text. `openComments` holds the comment
 * ranges that began before the paragraph, and afterwards those that are still open.
 */
export function convertModelParagraph(
  paragraph: Paragraph,
  resolver: StyleResolver | undefined,
  extraFormatting?: TextFormatting,
  openComments = new Set<number>(),
): Node {
  const inherited = inheritedFormatting(paragraph, resolver, extraFormatting);
  // Prepared nodes were made without a table's formatting, with one certain resolver and without
  // comment marks. If any of the three differs now, they would look wrong, and the content is
  // converted afresh.
  const prepared = extraFormatting ? undefined : preparedTexts.get(paragraph);
  const inline =
    prepared && prepared.resolver === resolver && openComments.size === 0
      ? prepared.nodes
      : paragraph.content.flatMap((item) => convertItem(item, inherited, resolver, openComments));
  const bookmarks = paragraph.content.flatMap((item) =>
    item.type === "bookmarkStart" ? { id: item.id, name: item.name } : [],
  );
  return schema.nodes.paragraph.create(
    {
      ...paragraphFormattingToAttrs(paragraph, resolver),
      bookmarks: bookmarks.length > 0 ? bookmarks : null,
    },
    inline,
  );
}

/** Runs that are converted in a moment. */
const MANY_RUNS = 1000;

/**
 * The key is the paragraph object itself, so a changed copy does not find the text of its
 * predecessor, and an entry can go when its paragraph does.
 */
const preparedTexts = new WeakMap<
  Paragraph,
  Readonly<{ resolver: StyleResolver | undefined; nodes: Fragment }>
>();

/**
 * Converts the text of a paragraph as long as a book in steps between which the page can answer.
 * `convertModelParagraph` finds it then.
 */
export async function prepareParagraph(
  paragraph: Paragraph,
  resolver: StyleResolver | undefined,
): Promise<void> {
  // Other items than runs may open or close comment ranges, which only the conversion in one go
  // keeps track of. Such paragraphs, and those below 1000 items, are left to it.
  if (paragraph.content.length < MANY_RUNS || !paragraph.content.every(isRun)) return;
  const inherited = inheritedFormatting(paragraph, resolver);
  const nodes: Node[] = [];
  for (const run of paragraph.content) {
    for (const node of convertRun(run, inherited, resolver)) nodes.push(node);
    // Awaiting only when a pause is due spares thousands of runs a needless turn of the event
    // loop's queue each.
    const pause = pauseIfDue();
    if (pause) await pause;
  }
  // Stored only when all runs are done, so that a conversion during a pause never finds half a
  // text.
  preparedTexts.set(paragraph, { resolver, nodes: Fragment.from(nodes) });
  await pauseIfDue();
}

/** What the runs of a paragraph look like as long as they say nothing themselves. */
export const inheritedFormatting = (
  { formatting }: Paragraph,
  resolver: StyleResolver | undefined,
  extraFormatting?: TextFormatting,
) =>
  mergeTextFormatting(
    resolver?.resolveParagraphStyle(formatting?.styleId).runFormatting,
    extraFormatting,
  );

function convertItem(
  item: ParagraphContent,
  inherited: TextFormatting | undefined,
  resolver: StyleResolver | undefined,
  openComments: Set<number>,
): Node | readonly Node[] {
  // The items have to come in document order, since a range start or end gives no node but changes
  // `openComments` for the items behind it.
  switch (item.type) {
    case "run":
      return applyCommentMarks(convertRun(item, inherited, resolver), openComments);
    case "hyperlink":
      return applyCommentMarks(convertHyperlink(item, inherited, resolver), openComments);
    case "simpleField":
    case "complexField":
      return convertField(item, inherited, resolver);
    case "inlineSdt":
      return convertInlineSdt(item, inherited, resolver);
    case "insertion":
    case "deletion":
    case "moveFrom":
    case "moveTo":
      return applyCommentMarks(
        convertTrackedChange(item, kindOf(item), inherited, resolver),
        openComments,
      );
    case "mathEquation":
      return convertMathEquation(item);
    case "commentRangeStart":
      openComments.add(item.id);
      return [];
    case "commentRangeEnd":
      openComments.delete(item.id);
      return [];
    case "bookmarkStart":
    case "bookmarkEnd":
    case "moveFromRangeStart":
    case "moveFromRangeEnd":
    case "moveToRangeStart":
    case "moveToRangeEnd":
    case "rawXml":
      return [];
  }
}

/** A text can show only one comment: the one that began first. */
function applyCommentMarks(inline: Node[], openComments: ReadonlySet<number>): Node[] {
  // A set yields its values in the order in which they were added. If comment 5 opens, then 8, and
  // then 5 closes, the text between carries 5 as long as it is open, and 8 after that.
  const [commentId] = openComments;
  if (commentId === undefined) return inline;
  const mark = schema.marks.comment.create({ commentId });
  return inline.map((node) => (node.isText ? node.mark(mark.addToSet(node.marks)) : node));
}

/** What the paragraph says itself, else what its style gives; all but the bookmarks. */
export function paragraphFormattingToAttrs(
  { formatting: own, sectionProperties, listRendering, ...paragraph }: Paragraph,
  resolver: StyleResolver | undefined,
): Omit<ParagraphAttrs, "bookmarks"> {
  const style = resolver?.resolveParagraphStyle(own?.styleId);
  const inherited = style?.paragraphFormatting;
  // In a style the list number 0 means no list and is dropped here. The paragraph's own 0 is kept
  // below, where it keeps the style's list away.
  const styleNumPr = inherited?.numPr?.numId === 0 ? undefined : inherited?.numPr;
  // A first-line indent of its own does not hang because that of the style does.
  const ownFirstLine = own?.indentFirstLine !== undefined;
  // With `??` an own 0 or false still beats the style: `spaceAfter` 0 against the style's 120
  // gives 0. Tab stops and text formatting are merged instead of replaced. A style that hangs,
  // with an own `indentFirstLine` of 360, gives `hangingIndent` false unless the paragraph itself
  // says otherwise. What the paragraph said and what the style gave also stay apart, in
  // `_originalFormatting` and `_styleFormatting`.
  return {
    paraId: paragraph.paraId ?? null,
    textId: paragraph.textId ?? null,
    styleId: own?.styleId ?? null,
    numPr: own?.numPr ?? styleNumPr ?? null,
    listNumFmt: listRendering?.numFmt ?? null,
    listIsBullet: listRendering?.isBullet ?? null,
    listMarker: listRendering?.marker ?? null,
    alignment: own?.alignment ?? inherited?.alignment ?? null,
    spaceBefore: own?.spaceBefore ?? inherited?.spaceBefore ?? null,
    spaceAfter: own?.spaceAfter ?? inherited?.spaceAfter ?? null,
    lineSpacing: own?.lineSpacing ?? inherited?.lineSpacing ?? null,
    lineSpacingRule: own?.lineSpacingRule ?? inherited?.lineSpacingRule ?? null,
    indentLeft: own?.indentLeft ?? inherited?.indentLeft ?? null,
    indentRight: own?.indentRight ?? inherited?.indentRight ?? null,
    indentFirstLine: own?.indentFirstLine ?? inherited?.indentFirstLine ?? null,
    hangingIndent: own?.hangingIndent ?? (!ownFirstLine && inherited?.hangingIndent) ?? false,
    borders: own?.borders ?? inherited?.borders ?? null,
    shading: own?.shading ?? inherited?.shading ?? null,
    tabs: mergeTabStops(inherited?.tabs, own?.tabs) ?? null,
    pageBreakBefore: own?.pageBreakBefore ?? inherited?.pageBreakBefore ?? null,
    keepNext: own?.keepNext ?? inherited?.keepNext ?? null,
    keepLines: own?.keepLines ?? inherited?.keepLines ?? null,
    contextualSpacing: own?.contextualSpacing ?? inherited?.contextualSpacing ?? null,
    outlineLevel: own?.outlineLevel ?? inherited?.outlineLevel ?? null,
    defaultTextFormatting:
      mergeTextFormatting(
        style?.runFormatting,
        resolveTextFormatting(own?.runProperties, resolver),
      ) ?? null,
    markChange: markChangeOf(paragraph.markChanges),
    sectionBreakType: sectionBreakType(sectionProperties?.sectionStart),
    sectionProperties: sectionProperties ?? null,
    _originalFormatting: own ?? null,
    _styleFormatting: inherited ?? null,
    _origins: [{}],
    _definitions: null,
  };
}

/** The editing document knows no break to the next column. */
export const sectionBreakType = (start: SectionStart | undefined) =>
  start === undefined || start === "nextColumn" ? null : start;
