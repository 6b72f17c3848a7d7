/*
 * Turns the inline content of an editor node into a flat list of runs, each with its place in the
 * document and the formatting that its marks give. `contentToRuns` walks the content and hands
 * fields to `convertField`, which can give several runs, and the rest to `convertInline`, which
 * gives one or none. Both get formatting from `extractRunFormatting`, which folds the marks into a
 * new object on each call, so runs share no formatting object.
 */
import type { Fragment, Mark, Node } from "prosemirror-model";
import { type MarkAttrs, markAttrs } from "../../editor/schema/base/markAttrs";
import { fieldAttrs, mathAttrs } from "../../editor/schema/base/nodeAttrs";
import { splitParts } from "../../editor/state/convert/fieldParts";
import { resolveColor, resolveHighlightToCss } from "../../model/colors";
import type { PositionTab } from "../../model/positionTab";
import type { Theme } from "../../model/theme";
import { halfPointsToPoints, twipsToPixels } from "../../model/units";
import { convertTabStop } from "./convertTabStop";
import type { FieldContent, FlowRun, FlowRunFormatting } from "./flowBlock";
import { DEFAULT_FONT_SIZE } from "./flowBlock";
import { convertImageRun, convertObjectRun } from "./flowImage";
import type { FlowOptions } from "./flowOptions";

/** The runs of content that begins at `startPos`, with what its content controls hold. */
export function contentToRuns(
  content: Fragment,
  startPos: number,
  options: FlowOptions,
): FlowRun[] {
  const runs: FlowRun[] = [];
  // The positions that `descendants` gives count from the start of the content, so `startPos` is
  // added to each. Only a returned `false` would keep it from going down: an inline node that
  // gives no run itself, such as `sdt`, still has its children visited.
  content.descendants((inline, pos) => {
    if (inline.type.name === "field") {
      for (const run of convertField(inline, startPos + pos, options)) runs.push(run);
      return;
    }
    const run = convertInline(inline, startPos + pos, options);
    if (run) runs.push(run);
  });
  return runs;
}

/**
 * Only what the page itself has to say, such as its number, stays a field. The result of any other one
 * is text like that around it, though all of it has one position.
 */
function convertField(node: Node, pmStart: number, { theme }: FlowOptions): FlowRun[] {
  // Every run of the field gets this same place, however long its text is. In a field of size 1 at
  // 23, both "See " and "Emma" go from 23 to 24, so offsets into the text are no document
  // positions here.
  const place = { pmStart, pmEnd: pmStart + node.nodeSize };
  const field = readField(node);
  // A field of another type that has no result stays a field run with an empty fallback, so its
  // position is still held by a run.
  if (field.fieldType !== "OTHER" || !field.fallback) {
    return [{ kind: "field", ...field, ...extractRunFormatting(node.marks, theme), ...place }];
  }
  // The parts can differ in their marks, so the formatting is worked out for each part and not
  // once for the field.
  return splitParts(node).map(({ text, marks }) => {
    return { kind: "text", text, ...extractRunFormatting(marks, theme), ...place };
  });
}

/** Null for what is not painted, such as a shape. */
function convertInline(node: Node, pmStart: number, options: FlowOptions): FlowRun | null {
  // For text the size is its length in UTF-16 units, so an emoji takes two; a leaf such as a tab
  // takes one.
  const pmEnd = pmStart + node.nodeSize;
  switch (node.type.name) {
    case "text": {
      const formatting = extractRunFormatting(node.marks, options.theme);
      return { kind: "text", text: node.text ?? "", ...formatting, pmStart, pmEnd };
    }
    case "tab": {
      const formatting = extractRunFormatting(node.marks, options.theme);
      const place: PositionTab | null = node.attrs.position;
      // A tab with a position of its own goes through the same conversion as a tab stop, with 0 as
      // the stop's place. For other tabs the `position` key is left out altogether.
      const position = place && convertTabStop({ ...place, position: 0 });
      return { kind: "tab", ...formatting, ...(position && { position }), pmStart, pmEnd };
    }
    case "hardBreak":
      return { kind: "lineBreak", ...revisionOf(node), pmStart, pmEnd };
    case "image":
      return { ...convertImageRun(node, pmStart, options.pageContentHeight), ...revisionOf(node) };
    case "object":
      return { ...convertObjectRun(node, pmStart, options.pageContentHeight), ...revisionOf(node) };
    case "math": {
      // The text stands for a node of another size: "[equation]" has ten letters, but a formula at
      // 24 ends at 25.
      const text = mathAttrs(node).plainText || "[equation]";
      return { kind: "text", text, italic: true, fontFamily: "Cambria Math", pmStart, pmEnd };
    }
    default:
      return null;
  }
}

/** All that a run without letters has of its marks. */
function revisionOf({ marks }: Node): Pick<FlowRunFormatting, "changeRevisionId" | "isDeletion"> {
  // The theme matters only for colours, which are dropped here, so none is passed.
  const { changeRevisionId, isDeletion } = extractRunFormatting(marks, undefined);
  // An insertion gives just its id; `isDeletion` is added for a deletion alone.
  if (changeRevisionId === undefined) return {};
  return { changeRevisionId, ...(isDeletion && { isDeletion }) };
}

/** What a field shows wherever it stands. */
export function readField(node: Node): FieldContent {
  const { fieldType, displayText } = fieldAttrs(node);
  // A type outside the list, such as AUTHOR, becomes "OTHER", which is what `convertField` tests
  // for to turn the result into text.
  const liveType = LIVE_FIELDS.find((type) => type === fieldType) ?? "OTHER";
  return { fieldType: liveType, fallback: displayText ?? "" };
}

/**
 * Adding a type here keeps it a field run, with its stored result as the fallback.
 */
const LIVE_FIELDS: readonly FieldContent["fieldType"][] = ["PAGE", "NUMPAGES", "DATE", "TIME"];

/** Where two marks say the same thing, the later one holds. */
export function extractRunFormatting(
  marks: readonly Mark[],
  theme: Theme | null | undefined,
): FlowRunFormatting {
  const formatting: FlowRunFormatting = {};
  for (const mark of marks) applyMark(formatting, mark, theme);
  // Kerning is compared with the font size, so it has to wait until all marks are applied. With a
  // kerning of 24 and a font size of 28, 14 points reach the 12 needed; taken before the size
  // mark, the default size would decide instead.
  const spacing = marks.find((mark) => mark.type.name === "characterSpacing");
  if (spacing) applyCharacterSpacing(formatting, markAttrs<"characterSpacing">(spacing));
  return formatting;
}

function applyCharacterSpacing(
  formatting: FlowRunFormatting,
  { spacing, kerning }: MarkAttrs["characterSpacing"],
): void {
  if (spacing) formatting.letterSpacing = twipsToPixels(spacing);
  // Null leaves `isKerned` out, while 0 writes `false`: nothing said and kerning turned off stay
  // apart.
  if (kerning !== null) formatting.isKerned = isKerned(formatting, kerning);
}

/** The kerning is given as the size from which there is some, in half-points; 0 stands for none. */
export const isKerned = ({ fontSize = DEFAULT_FONT_SIZE }: FlowRunFormatting, kerning: number) =>
  kerning > 0 && fontSize >= halfPointsToPoints(kerning);

/**
 * Writes into the given object. Marks without a case here are passed over, among them
 * `characterSpacing`, which `extractRunFormatting` applies afterwards.
 */
function applyMark(
  formatting: FlowRunFormatting,
  mark: Mark,
  theme: Theme | null | undefined,
): void {
  switch (mark.type.name) {
    case "bold":
    case "italic":
    case "strike":
    case "superscript":
    case "subscript":
      formatting[mark.type.name] = true;
      break;
    case "allCaps":
      formatting.caps = "all";
      break;
    case "smallCaps":
      // `??=` lets all caps win over small caps in whichever order the two marks come.
      formatting.caps ??= "small";
      break;
    case "underline": {
      const { style, color } = markAttrs<"underline">(mark);
      formatting.underline = color ? { style, color: resolveColor(color, theme) } : { style };
      break;
    }
    case "textColor": {
      const { rgb, themeColor, themeTint, themeShade } = markAttrs<"textColor">(mark);
      // A tint or shade alone names no colour, so the run then gets no `color` at all.
      if (!rgb && !themeColor) break;
      const color = {
        rgb: rgb ?? undefined,
        themeColor: themeColor ?? undefined,
        themeTint: themeTint ?? undefined,
        themeShade: themeShade ?? undefined,
      };
      formatting.color = resolveColor(color, theme);
      break;
    }
    case "highlight":
      formatting.highlight = resolveHighlightToCss(markAttrs<"highlight">(mark).color);
      break;
    case "fontSize":
      formatting.fontSize = halfPointsToPoints(markAttrs<"fontSize">(mark).size);
      break;
    case "fontFamily": {
      const { ascii, hAnsi } = markAttrs<"fontFamily">(mark);
      // The `hAnsi` font counts only where there is no `ascii` one.
      const fontFamily = ascii || hAnsi;
      if (fontFamily) formatting.fontFamily = fontFamily;
      break;
    }
    case "hyperlink": {
      const { href, tooltip } = markAttrs<"hyperlink">(mark);
      formatting.hyperlink = tooltip ? { href, tooltip } : { href };
      break;
    }
    case "footnoteRef": {
      const { id, noteType } = markAttrs<"footnoteRef">(mark);
      // The mark keeps its id as a string, the run as a number: "12" becomes 12. An endnote
      // reference leaves no trace in the formatting.
      if (noteType !== "endnote") formatting.footnoteRefId = Number.parseInt(id, 10);
      break;
    }
    case "comment": {
      const { commentId } = markAttrs<"comment">(mark);
      // Tested against null because 0 is a valid comment id.
      if (commentId !== null) {
        // Comments can overlap on the same text, so the ids add up in the order of the marks
        // instead of replacing each other.
        formatting.commentIds = [...(formatting.commentIds ?? []), commentId];
      }
      break;
    }
    case "insertion":
    case "deletion": {
      const { author, date, revisionId } = markAttrs<"insertion" | "deletion">(mark);
      // Text that was inserted and then deleted can bear both marks: both flags then stand, while
      // the author and the revision id are those of the later mark.
      formatting[mark.type.name === "insertion" ? "isInsertion" : "isDeletion"] = true;
      formatting.changeAuthor = author;
      formatting.changeRevisionId = revisionId;
      if (date) formatting.changeDate = date;
      break;
    }
  }
}
