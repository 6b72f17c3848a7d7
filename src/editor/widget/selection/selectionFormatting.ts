import type { Mark } from "prosemirror-model";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { marksToFormatting } from "../../schema/marks/defaultTextFormatting";
import { BULLET_LIST } from "../../schema/paragraphs/listItems";
import type { SelectionState } from "../../state/selectionState";
import { TOGGLED_MARKS } from "../../ui/commands/formatCommands";
import type { SelectionFormatting } from "../../ui/commands/selectionFormatting";
import type { ListState } from "../../ui/options/paragraphs";

/**
 * `marks` are those of the selected text or, at a cursor, of the text that is typed next. `listIsBullet` is what
 * is known of the paragraph's list; null when that is nothing.
 */
export function toSelectionFormatting(
  { paragraphFormatting: paragraph, styleId }: SelectionState,
  marks: readonly Mark[],
  listIsBullet: ParagraphAttrs["listIsBullet"],
): SelectionFormatting {
  const text = marksToFormatting(marks);
  const { rgb } = text.color ?? {};
  const names = new Set(marks.map(({ type }) => type.name));
  return {
    ...Object.fromEntries(TOGGLED_MARKS.map((name) => [name, names.has(name)])),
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
