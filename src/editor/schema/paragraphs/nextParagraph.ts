import type { Mark, Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { anyFields } from "../../../model/definedFields";
import type { TextFormatting } from "../../../model/formatting";
import { mergeFonts } from "../../../model/mergeFormatting";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { createParagraph } from "../base/paragraphStyles";
import { STYLE_ATTRS, type StyleAttr } from "../base/styleAttrs";
import { marksToFormatting } from "../marks/defaultTextFormatting";
import { startingMarks } from "../marks/startingMarks";
import { followingAttrs } from "./followingAttrs";
import { indentsOfStyle, isListItem } from "./listItems";
import { paragraphDepth } from "./splitParagraph";

/** An empty paragraph in which the author goes on writing behind the one with the cursor. */
export function createNextParagraph(state: EditorState): Node {
  const { $from } = state.selection;
  const depth = paragraphDepth($from);
  const following = followingAttrs(state);
  if (following) return $from.node(depth).type.create(following);
  return depth > 0
    ? createParagraphLike($from.node(depth), startingMarks(state))
    : createParagraph(state);
}

/** An empty paragraph in the look of the template. */
export function createParagraphLike(template: Node, marks: readonly Mark[] | null = null): Node {
  const own = paragraphAttrs(template.type.create());
  return template.type.create(continuedAttrs(paragraphAttrs(template), own, marks));
}

/**
 * What a new paragraph takes over where it has nothing of its own. Alignment and indents are among
 * it: mostly they come from the style, which the new paragraph has too.
 */
const INHERITED_PARA_ATTRS = [
  "defaultTextFormatting",
  "styleId",
  "lineSpacing",
  "lineSpacingRule",
  "spaceAfter",
  "spaceBefore",
  "contextualSpacing",
  "alignment",
  "indentLeft",
  "indentRight",
  "indentFirstLine",
  "_styleFormatting",
] as const satisfies readonly (keyof ParagraphAttrs)[];

/** What holds for one paragraph only, also where its style says so. */
const SINGLE_PARA_ATTRS = new Set<StyleAttr>(["numPr", "borders", "pageBreakBefore"]);

/** What it has only as far as the style says so, unless it is among the inherited. */
const STYLED_PARA_ATTRS = STYLE_ATTRS.filter((name) => !SINGLE_PARA_ATTRS.has(name));

/** `own` are the present attributes of the new paragraph, `marks` those of its first text. */
export function continuedAttrs(
  source: ParagraphAttrs,
  own: ParagraphAttrs,
  marks: readonly Mark[] | null,
): Partial<ParagraphAttrs> {
  const style = source._styleFormatting;
  const attrs: Partial<ParagraphAttrs> = Object.fromEntries([
    ...STYLED_PARA_ATTRS.map((name) => [name, own[name] ?? style?.[name] ?? null]),
    ...INHERITED_PARA_ATTRS.map((name) => [name, own[name] ?? source[name]]),
  ]);
  const { hangingIndent } = own.indentFirstLine === null ? source : own;
  const defaultTextFormatting = withFontOf(marks ?? [], attrs.defaultTextFormatting ?? {});
  const leavesList = isListItem(source) && !isListItem(own);
  return {
    ...attrs,
    hangingIndent,
    ...(leavesList && indentsOfStyle(source)),
    defaultTextFormatting: defaultTextFormatting ?? null,
  };
}

function withFontOf(marks: readonly Mark[], formatting: TextFormatting) {
  const { fontSize = formatting.fontSize, fontFamily } = marksToFormatting(marks);
  const present = formatting.fontFamily;
  const isOther = fontFamily?.ascii && fontFamily.ascii !== present?.ascii;
  return anyFields<TextFormatting>({
    ...formatting,
    fontSize,
    fontFamily: isOther ? mergeFonts(present, fontFamily) : present,
  });
}
