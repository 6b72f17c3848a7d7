import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { BULLET_LIST } from "../../schema/paragraphs/listItems";
import type { SelectionState } from "../../state/selectionState";
import type { ListState } from "../../ui/options/paragraphs";
import type { SelectionFormatting } from "../../ui/toolbar/selectionFormatting";

/** `listIsBullet` is what the paragraph says of its own list; null when it says nothing. */
export function toSelectionFormatting(
  { textFormatting: text, paragraphFormatting: paragraph, styleId }: SelectionState,
  listIsBullet: ParagraphAttrs["listIsBullet"],
): SelectionFormatting {
  const { rgb } = text.color ?? {};
  return {
    bold: text.bold,
    italic: text.italic,
    underline: text.underline !== undefined,
    strike: text.strike,
    superscript: text.vertAlign === "superscript",
    subscript: text.vertAlign === "subscript",
    fontFamily: text.fontFamily?.ascii ?? text.fontFamily?.hAnsi,
    fontSize: text.fontSize,
    color: rgb && `#${rgb}`,
    highlight: text.highlight,
    alignment: paragraph.alignment ?? undefined,
    lineSpacing: paragraph.lineSpacing ?? undefined,
    listState: toListState(paragraph.numPr, listIsBullet),
    styleId: styleId ?? undefined,
    indentLeft: paragraph.indentLeft ?? undefined,
  };
}

function toListState(
  numPr: ParagraphAttrs["numPr"] | undefined,
  listIsBullet: ParagraphAttrs["listIsBullet"],
): ListState | undefined {
  if (!numPr?.numId) return undefined; // number 0 takes a paragraph out of the list of its style
  const isBullet = listIsBullet ?? numPr.numId === BULLET_LIST;
  return {
    type: isBullet ? "bullet" : "numbered",
    level: numPr.ilvl ?? 0,
    isInList: true,
    numId: numPr.numId,
  };
}
