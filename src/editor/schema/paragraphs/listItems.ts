import type { ParagraphFormatting } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import type { NumberingDefinitions } from "../../../model/numberingDefinitions";
import { numberingMapOf } from "../../../model/numberingMap";
import type { ParagraphAttrs } from "../base/nodeAttrs";

/** The numbers of the lists that the editor makes. Further numbered ones go on from there. */
export const BULLET_LIST = 1;
export const NUMBERED_LIST = 2;

/** Number 0 takes a paragraph out of the list of its style. */
export const isListItem = (attrs: ParagraphAttrs | null): attrs is ParagraphAttrs =>
  Boolean(attrs?.numPr?.numId);

/** Whether an item is in a list that the editor made since the file was read. */
export const isMadeHere = (attrs: ParagraphAttrs, isBullet: boolean): boolean =>
  isListItem(attrs) && attrs.listMarker === null && attrs.listIsBullet === isBullet;

export const OUT_OF_LIST = {
  numPr: null,
  listIsBullet: null,
  listNumFmt: null,
  listMarker: null,
} as const satisfies Partial<ParagraphAttrs>;

/** The layout then indents an item by its level. */
export const WITHOUT_INDENT = { indentLeft: null, indentFirstLine: null, hangingIndent: null };

/** In a list its indents take the place of those that a paragraph has from its style only. */
export const joinList = (attrs: ParagraphAttrs): Partial<ParagraphAttrs> =>
  exchangeIndents(attrs, indentsOfStyle(attrs), WITHOUT_INDENT);

export const leaveList = (attrs: ParagraphAttrs): Partial<ParagraphAttrs> => ({
  ...OUT_OF_LIST,
  ...(isListItem(attrs) && exchangeIndents(attrs, WITHOUT_INDENT, indentsOfStyle(attrs))),
});

type Indents = Pick<ParagraphAttrs, "indentLeft" | "indentFirstLine" | "hangingIndent">;

export const indentsOfStyle = ({ _styleFormatting }: ParagraphAttrs): Indents =>
  indentsIn(_styleFormatting);

const indentsIn = (formatting: ParagraphFormatting | null | undefined): Indents => ({
  indentLeft: formatting?.indentLeft ?? null,
  indentFirstLine: formatting?.indentFirstLine ?? null,
  hangingIndent: formatting?.hangingIndent ?? false,
});

/** With those that an item has from its list, as when the file is read again. */
export function shownIndents(attrs: ParagraphAttrs, numbering?: NumberingDefinitions): Indents {
  const { indentLeft, indentFirstLine, hangingIndent, numPr, listIsBullet } = attrs;
  const own = { indentLeft, indentFirstLine, hangingIndent };
  if (!numPr?.numId) return own;
  const isMade = isMadeHere(attrs, listIsBullet === true);
  const read = isMade || !numbering ? own : withMissing(own, indentsInFile(attrs, numbering));
  const isComplete = read.indentLeft !== null && !isMade;
  return isComplete ? read : withMissing(read, indentsOfLevel(numPr.ilvl ?? 0));
}

const withMissing = (own: Indents, given: Indents): Indents => ({
  ...(own.indentFirstLine === null ? given : own),
  indentLeft: own.indentLeft ?? given.indentLeft,
});

/** The list comes before the style, unless it is that of the style. */
function indentsInFile(attrs: ParagraphAttrs, numbering: NumberingDefinitions): Indents {
  const ofList = indentsIn(levelInFile(attrs, numbering)?.pPr);
  const ofStyle = indentsOfStyle(attrs);
  const isListOfStyle = formattingEquals(attrs.numPr, attrs._styleFormatting?.numPr);
  return isListOfStyle ? withMissing(ofStyle, ofList) : withMissing(ofList, ofStyle);
}

/** Null where neither the paragraph nor its list in the file says so. */
export function hasBullet(attrs: ParagraphAttrs, numbering: NumberingDefinitions): boolean | null {
  const level = levelInFile(attrs, numbering);
  return attrs.listIsBullet ?? (level ? level.numFmt === "bullet" : null);
}

const levelInFile = ({ numPr }: ParagraphAttrs, numbering: NumberingDefinitions) =>
  numberingMapOf(numbering).getLevel(numPr?.numId ?? 0, numPr?.ilvl ?? 0);

/** Twips, for the lists that the editor makes. */
export const indentsOfLevel = (ilvl: number) => ({
  indentLeft: (ilvl + 1) * 720,
  indentFirstLine: -360,
  hangingIndent: true,
});

/** Those of the paragraph that are as in `before`, as in `after`. */
const exchangeIndents = (attrs: Indents, before: Indents, after: Indents): Partial<Indents> => ({
  ...(attrs.indentLeft === before.indentLeft && { indentLeft: after.indentLeft }),
  ...(attrs.indentFirstLine === before.indentFirstLine && {
    indentFirstLine: after.indentFirstLine,
    hangingIndent: after.hangingIndent,
  }),
});

/**
 * For an item at a new place or level. What the file said of its marker no longer holds; the list's
 * definition does.
 */
export const renewedMarker = ({ listMarker }: ParagraphAttrs): Partial<ParagraphAttrs> =>
  listMarker === null ? {} : { listMarker: null, listIsBullet: null, listNumFmt: null };
