import type { Document } from "../../../model/document";
import type { ParagraphFormatting } from "../../../model/formatting";
import type {
  ListLevel,
  NumberingDefinitions,
  NumberingInstance,
} from "../../../model/numberingDefinitions";
import { createNumberingMap } from "../../../model/numberingMap";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { paragraphsIn } from "./commentRanges";

/** The formatting of a paragraph with the number that its list has in the document. */
export function numberAsInDocument(
  formatting: ParagraphFormatting | undefined,
  { numPr, listMarker, listIsBullet }: ParagraphAttrs,
  lists: EditorLists | undefined,
): ParagraphFormatting | undefined {
  // Items that were read have a marker; those without a kind belong to a list that nothing defines.
  if (!lists || !numPr?.numId || listMarker !== null || listIsBullet === null) return formatting;
  const item = { numId: numPr.numId, level: numPr.ilvl ?? 0, isBullet: listIsBullet };
  const numId = lists.numIdFor(item);
  return numId === numPr.numId ? formatting : { ...formatting, numPr: { ...numPr, numId } };
}

type ListItem = Readonly<{ numId: number; level: number; isBullet: boolean }>;

/** The lists of documents that stand for one of the editor's, with the number that it has there. */
const editorNumbers = new WeakMap<NumberingInstance, number>();

/**
 * The editor numbers its lists 1 and 2, whatever the document has under these numbers. This finds
 * them a list of the document, or adds one to a copy of its definitions.
 */
export class EditorLists {
  definitions: NumberingDefinitions;

  constructor(private readonly base: Document) {
    this.definitions = base.package.numbering;
  }

  numIdFor({ numId, level, isBullet }: ListItem): number {
    const lists = createNumberingMap(this.definitions);
    const formatOf = (id: number) => lists.getLevel(id, level)?.numFmt;
    const own = formatOf(numId);
    if (own && isBullet === (own === "bullet")) return numId;

    const { nums } = this.definitions;
    const fitting = nums.filter((num) => formatOf(num.numId) === (isBullet ? "bullet" : "decimal"));
    const list =
      fitting.find((num) => editorNumbers.get(num) === numId) ??
      // A numbered list in use would count on from there.
      fitting.find((num) => isBullet || !this.isInUse(num)) ??
      this.addList(isBullet);
    editorNumbers.set(list, numId);
    return list.numId;
  }

  private isInUse({ numId }: NumberingInstance): boolean {
    const { document, styles } = this.base.package;
    return (
      paragraphsIn(document.content).some(({ formatting }) => formatting?.numPr?.numId === numId) ||
      (styles?.styles.some(({ pPr }) => pPr?.numPr?.numId === numId) ?? false)
    );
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

const LEVELS = [0, 1, 2, 3, 4, 5, 6, 7, 8];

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
  pPr: { indentLeft: (ilvl + 1) * 720, indentFirstLine: -360, hangingIndent: true },
});
