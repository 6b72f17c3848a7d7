import { definedFields } from "../../../model/definedFields";
import type { ParagraphFormatting } from "../../../model/formatting";
import {
  LIST_LEVELS,
  type ListLevel,
  type NumberingDefinitions,
  type NumberingInstance,
} from "../../../model/numberingDefinitions";
import { numberingMapOf } from "../../../model/numberingMap";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { indentsOfLevel } from "../../schema/paragraphs/listItems";

/** The formatting of a paragraph with the number that its list has in the document. */
export function numberAsInDocument(
  formatting: ParagraphFormatting | undefined,
  { numPr, listMarker, listIsBullet }: ParagraphAttrs,
  lists: EditorLists | undefined,
): ParagraphFormatting | undefined {
  // Items that were read have a marker; those without a kind belong to a list that nothing defines.
  if (!lists || !numPr?.numId || listMarker !== null || listIsBullet === null) return formatting;
  const numId = lists.numIdFor(numPr.numId, listIsBullet);
  return { ...formatting, numPr: { ...numPr, numId } };
}

/** For a new item: without the indents that its list gives it anyway. */
export function withoutListIndents(
  formatting: ParagraphFormatting | undefined,
  lists: EditorLists | undefined,
): ParagraphFormatting | undefined {
  const { numId = 0, ilvl = 0 } = formatting?.numPr ?? {};
  const level = numId && lists && numberingMapOf(lists.definitions).getLevel(numId, ilvl);
  if (!formatting || !level) return formatting;
  const { indentLeft, indentFirstLine, hangingIndent, ...others } = formatting;
  const given = level.pPr ?? {};
  const hasOwnFirstLine =
    indentFirstLine !== given.indentFirstLine || hangingIndent !== given.hangingIndent;
  return definedFields<ParagraphFormatting>({
    ...others,
    indentLeft: indentLeft === given.indentLeft ? undefined : indentLeft,
    ...(hasOwnFirstLine && { indentFirstLine, hangingIndent }),
  });
}

/** The lists of documents that stand for one of the editor's, with the number that it has there. */
const editorNumbers = new WeakMap<NumberingInstance, number>();

/**
 * The editor numbers its lists from 1 on, whatever the document has under these numbers. This finds
 * the list that was made for one of them, or adds one to a copy of the document's definitions.
 */
export class EditorLists {
  constructor(public definitions: NumberingDefinitions) {}

  numIdFor(editorNumber: number, isBullet: boolean): number {
    const { nums } = this.definitions;
    const made = nums.find((num) => editorNumbers.get(num) === editorNumber);
    const list = made ?? this.addList(isBullet);
    editorNumbers.set(list, editorNumber);
    return list.numId;
  }

  private addList(isBullet: boolean): NumberingInstance {
    const { abstractNums, nums } = this.definitions;
    const abstractNumId = Math.max(-1, ...abstractNums.map((one) => one.abstractNumId)) + 1;
    const list = { numId: Math.max(0, ...nums.map((num) => num.numId)) + 1, abstractNumId };
    const levels = LEVELS.map((ilvl) => listLevel(ilvl, isBullet));
    this.definitions = {
      abstractNums: [...abstractNums, { abstractNumId, multiLevelType: "multilevel", levels }],
      nums: [...nums, list],
    };
    return list;
  }
}

const LEVELS = [...Array(LIST_LEVELS).keys()];

/** Markers and indents as the editor shows them. */
const listLevel = (ilvl: number, isBullet: boolean): ListLevel => ({
  ilvl,
  start: 1,
  numFmt: isBullet ? "bullet" : "decimal",
  lvlText: isBullet
    ? "•"
    : LEVELS.slice(0, ilvl + 1)
        .map((upper) => `%${upper + 1}.`)
        .join(""),
  lvlJc: "left",
  pPr: indentsOfLevel(ilvl),
});
