/*
 * Turns a paragraph node of the editing document into the block that the layout measures.
 * Attributes come first: the node's own are joined with table spacing, the paragraph style, list
 * definitions and document settings, with spacing, indents and font sizes changed to pixels and
 * points. The content then becomes runs, whose missing fonts are filled in from those attributes
 * and the style. When the paragraph that stood here before has the same attributes, the converted
 * ones are kept and `renewRuns` gets the earlier result to work from.
 */
import type { Fragment, Node } from "prosemirror-model";
import { type ParagraphAttrs, paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { shownIndents } from "../../editor/schema/paragraphs/listItems";
import { type ResolvedStyle, resolverOf } from "../../editor/state/convert/styleResolver";
import type { LayoutSettings } from "../../model/document";
import type { ParagraphFormatting } from "../../model/formatting";
import type { StyleDefinitions } from "../../model/styleDefinitions";
import { halfPointsToPoints, twipsToPixels } from "../../model/units";
import { nextBlockId } from "./blockIds";
import type { Converted } from "./convertChildren";
import { convertTabStop } from "./convertTabStop";
import type {
  FlowBlock,
  FlowListItem,
  FlowParagraphAttrs,
  ParagraphBlock,
  ParagraphSpacing,
} from "./flowBlock";
import { convertParagraphBorders } from "./flowBorders";
import type { FlowOptions } from "./flowOptions";
import { contentToRuns, isKerned } from "./flowRuns";
import { renewRuns } from "./renewRuns";
import { withTableSpacing } from "./tableStyleSpacing";

/** Twips around a paragraph that leaves its spaces to the program; list items have none. */
const AUTOMATIC_SPACE = 280;
/** Line spacing is stored in 240ths of a line. */
const PARTS_OF_A_LINE = 240;

/** Of a paragraph that was at the same place `before`, only the text that is new is converted. */
export function convertParagraph(
  node: Node,
  startPos: number,
  options: FlowOptions,
  before?: Converted<FlowBlock>,
): ParagraphBlock {
  // Attributes are compared by identity, which works because an edit of the text alone carries the
  // same object over to the new node. The options are not compared, so `before` has to stem from a
  // conversion with the same ones.
  const known =
    before?.node.attrs === node.attrs && before.result.kind === "paragraph"
      ? { node: before.node, result: before.result }
      : undefined;
  const pmAttrs = withTableSpacing(paragraphAttrs(node), options);
  const attrs = known?.result.attrs ?? convertParagraphAttrs(pmAttrs, options);
  // Looked up even when the attributes are kept, as new runs need the style's own size and
  // kerning.
  const { fontSize, kerning } = resolveStyle(pmAttrs, options.styles).runFormatting ?? {};
  const convertContent = (content: Fragment, pos: number) => {
    const runs = contentToRuns(content, pos, options);
    for (const run of runs) {
      const isText = run.kind === "text" || run.kind === "field";
      const hasFont = isText || run.kind === "tab";
      // `??=` leaves alone what a run says itself. Tabs take the font but neither size nor
      // kerning. The size is filled in before `isKerned` is asked, so the run handed over already
      // has it.
      if (hasFont && attrs.defaultFontFamily) run.fontFamily ??= attrs.defaultFontFamily;
      if (isText && fontSize) run.fontSize ??= halfPointsToPoints(fontSize);
      if (isText && kerning) run.isKerned ??= isKerned(run, kerning);
    }
    return runs;
  };
  // The content starts one position after the node's own, behind its opening token.
  const runs = known
    ? renewRuns(node, known, convertContent)
    : convertContent(node.content, startPos + 1);
  // Each conversion gives a new id, even when the attributes are kept.
  return {
    kind: "paragraph",
    id: nextBlockId(),
    runs,
    attrs,
    pmStart: startPos,
    pmEnd: startPos + node.nodeSize,
  };
}

export function convertParagraphAttrs(
  pmAttrs: ParagraphAttrs,
  { styles, numbering, settings = {} }: FlowOptions = {},
): FlowParagraphAttrs {
  const attrs: FlowParagraphAttrs = {};
  const { paragraphFormatting, runFormatting } = resolveStyle(pmAttrs, styles);
  // The paragraph's own entries override the style's, also with false.
  const formatting = { ...paragraphFormatting, ...pmAttrs._originalFormatting };
  const alignment = ALIGNMENTS.get(pmAttrs.alignment ?? "");
  if (alignment) attrs.alignment = alignment;
  const spacing = convertSpacing(pmAttrs, formatting, settings);
  if (spacing) attrs.spacing = spacing;
  const indent = convertIndent(pmAttrs, numbering);
  if (indent) attrs.indent = indent;

  if (pmAttrs.styleId) attrs.styleId = pmAttrs.styleId;
  if (pmAttrs.pageBreakBefore) attrs.pageBreakBefore = true;
  if (pmAttrs.keepNext) attrs.keepNext = true;
  if (pmAttrs.keepLines) attrs.keepLines = true;
  if (formatting.widowControl === false) attrs.widowControl = false;
  if (pmAttrs.contextualSpacing) attrs.contextualSpacing = true;
  if (pmAttrs.listMarker) attrs.listMarker = pmAttrs.listMarker;
  const listItem = convertListItem(pmAttrs);
  if (listItem) attrs.listItem = listItem;
  if (pmAttrs.tabs?.length) attrs.tabs = pmAttrs.tabs.map(convertTabStop);
  if (pmAttrs.markChange) attrs.endRevisionId = pmAttrs.markChange.info.id;
  if (settings.tabInterval) attrs.tabInterval = settings.tabInterval;

  const borders = pmAttrs.borders && convertParagraphBorders(pmAttrs.borders);
  if (borders) attrs.borders = borders;
  if (pmAttrs.shading?.fill?.rgb) attrs.shading = `#${pmAttrs.shading.fill.rgb}`;

  // One source is taken whole: with `defaultTextFormatting` present, the style's run formatting
  // adds nothing, even for fields that are absent there.
  const { fontSize, fontFamily, bold, italic } =
    pmAttrs.defaultTextFormatting ?? runFormatting ?? {};
  if (fontSize) attrs.defaultFontSize = halfPointsToPoints(fontSize);
  const defaultFontFamily = fontFamily?.ascii ?? fontFamily?.hAnsi;
  if (defaultFontFamily) attrs.defaultFontFamily = defaultFontFamily;
  if (bold) attrs.defaultBold = true;
  if (italic) attrs.defaultItalic = true;
  return attrs;
}

const resolveStyle = ({ styleId }: ParagraphAttrs, styles?: StyleDefinitions): ResolvedStyle =>
  styles ? resolverOf(styles).resolveParagraphStyle(styleId) : {};

/**
 * An alignment that is not listed is left out of the result.
 */
const ALIGNMENTS = new Map<string, FlowParagraphAttrs["alignment"]>([
  ["left", "left"],
  ["start", "left"],
  ["center", "center"],
  ["right", "right"],
  ["end", "right"],
  ["both", "justify"],
  ["distribute", "justify"],
]);

function convertSpacing(
  pmAttrs: ParagraphAttrs,
  { beforeAutospacing, afterAutospacing }: ParagraphFormatting,
  { addsSpaces, automaticSpace = AUTOMATIC_SPACE }: LayoutSettings,
): ParagraphSpacing | undefined {
  const { lineSpacing, lineSpacingRule } = pmAttrs;
  // A list number of 0 means no list, so such a paragraph still gets the automatic space.
  const automatic = pmAttrs.numPr?.numId ? 0 : automaticSpace;
  // Automatic spacing wins over a stored value: 100 twips become the usual 280, or 18.67 pixels.
  const spaceBefore = beforeAutospacing ? automatic : pmAttrs.spaceBefore;
  const spaceAfter = afterAutospacing ? automatic : pmAttrs.spaceAfter;
  // Null stands for not stated; 0 is a value and is kept. `addsSpaces` alone therefore yields no
  // spacing.
  if (spaceBefore === null && spaceAfter === null && lineSpacing === null) return undefined;
  const spacing: ParagraphSpacing = {};
  if (spaceBefore !== null) spacing.before = twipsToPixels(spaceBefore);
  if (spaceAfter !== null) spacing.after = twipsToPixels(spaceAfter);
  if (addsSpaces) spacing.isAdded = true;
  if (lineSpacing === null) return spacing;
  if (lineSpacingRule === "exact" || lineSpacingRule === "atLeast") {
    const line = twipsToPixels(lineSpacing);
    return { ...spacing, line, lineUnit: "px", lineRule: lineSpacingRule };
  }
  // Any other rule, or none, makes the line a multiple: 360 / 240 is 1.5.
  return {
    ...spacing,
    line: lineSpacing / PARTS_OF_A_LINE,
    lineUnit: "multiplier",
    lineRule: "auto",
  };
}

function convertIndent(
  pmAttrs: ParagraphAttrs,
  numbering: FlowOptions["numbering"],
): FlowParagraphAttrs["indent"] {
  const { indentRight } = pmAttrs;
  const { indentLeft, indentFirstLine, hangingIndent } = shownIndents(pmAttrs, numbering);
  // `hangingIndent` alone gives no indent, as it only says how to read the first line's.
  if (indentLeft === null && indentRight === null && indentFirstLine === null) return undefined;
  const indent: FlowParagraphAttrs["indent"] = {};
  if (indentLeft !== null) indent.left = twipsToPixels(indentLeft);
  if (indentRight !== null) indent.right = twipsToPixels(indentRight);
  if (indentFirstLine !== null) {
    // A value of -360 twips becomes `hanging` 24 or, without the flag, `firstLine` -24, so the two
    // never occur together.
    if (hangingIndent) indent.hanging = Math.abs(twipsToPixels(indentFirstLine));
    else indent.firstLine = twipsToPixels(indentFirstLine);
  }
  return indent;
}

function convertListItem({ numPr, listIsBullet, listMarker }: ParagraphAttrs) {
  // Covers both absent numbering and number 0. Below, a missing level counts as level 0.
  if (!numPr?.numId) return undefined;
  const item: FlowListItem = { numId: numPr.numId, level: numPr.ilvl ?? 0 };
  if (listIsBullet !== null) item.isBullet = listIsBullet;
  if (listMarker) item.storedMarker = listMarker;
  return item;
}
