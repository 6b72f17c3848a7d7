/*
 * Turns a paragraph element into the model's record. The content passes through a chain: items are
 * read, field runs are assembled, neighbouring runs are consolidated, and hiding by style comes
 * last. The properties are read separately, and `applyNumbering` completes them from the
 * paragraph's style and its list level. The two halves meet in `parseParagraph`, where hiding
 * needs the style id that the properties supply.
 */
import { definedFields } from "../definedFields";
import type { ParagraphFormatting } from "../formatting";
import type { Change, Paragraph } from "../paragraph";
import { assembleFields } from "./complexFields";
import { consolidateParagraphContent } from "./consolidateRuns";
import { hideByStyle } from "./hideByStyle";
import { parseParagraphProperties, parseParagraphPropertyChanges } from "./parseFormatting";
import { parseParagraphContents } from "./parseParagraphContents";
import { parseSectionProperties } from "./parseSectionProperties";
import type { ReadingContext } from "./readingContext";
import { parseTrackedChangeInfo } from "./trackedChanges";
import { findChild, getAttribute, type XmlElement } from "./xml";

/**
 * Fields have to be assembled here because `parseParagraphContents` leaves them as runs, and
 * consolidation then works on finished fields. The properties are read before the record is built,
 * as `hideByStyle` asks for their style id.
 */
export function parseParagraph(paragraph: XmlElement, context: ReadingContext): Paragraph {
  const items = assembleFields(parseParagraphContents(paragraph, context), context.trace);
  const content = consolidateParagraphContent(items, context.trace);
  const properties = parseProperties(findChild(paragraph, "pPr"), context);
  // Looks for the id under the `w14` prefix first and then under `w`. With `||`, an empty
  // attribute counts as absent.
  const id = (name: string) =>
    getAttribute(paragraph, "w14", name) || getAttribute(paragraph, "w", name) || undefined;
  return definedFields<Paragraph>({
    type: "paragraph",
    content: context.hidingStyles
      ? hideByStyle(content, context.hidingStyles, properties.formatting?.styleId)
      : content,
    paraId: id("paraId"),
    textId: id("textId"),
    ...properties,
  });
}

function parseProperties(
  properties: XmlElement | undefined,
  context: ReadingContext,
): Omit<Paragraph, "type" | "content"> {
  // A paragraph without properties skips `applyNumbering` too, so it gets neither formatting nor a
  // list.
  if (!properties) return {};
  // Numbering goes first, so that the property changes are read against formatting that already
  // includes the list reference and indents.
  const { formatting, listRendering } = applyNumbering(
    parseParagraphProperties(properties, context.theme),
    context,
  );
  const section = findChild(properties, "sectPr");
  return {
    formatting,
    propertyChanges: parseParagraphPropertyChanges(properties, context.theme, formatting),
    sectionProperties: section && parseSectionProperties(section),
    listRendering,
    markChanges: parseMarkChanges(findChild(properties, "rPr")),
  };
}

/**
 * Gives at most one change for each name in `MARK_CHANGES`, in the order of that table and not of
 * the document. Without any, the result is undefined, not an empty list.
 */
function parseMarkChanges(markProperties: XmlElement | undefined): readonly Change[] | undefined {
  const changes = MARK_CHANGES.flatMap(([name, type]): Change | [] => {
    const change = findChild(markProperties, name);
    return change ? { type, info: parseTrackedChangeInfo(change) } : [];
  });
  return changes.length > 0 ? changes : undefined;
}

const MARK_CHANGES = [
  ["ins", "insertion"],
  ["moveTo", "moveTo"],
  ["del", "deletion"],
  ["moveFrom", "moveFrom"],
] as const;

/**
 * Fills in what a list gives its paragraphs: the reference to the list, which may come from the
 * paragraph's style, and the indents of its level where neither the paragraph nor that style names any.
 */
export function applyNumbering(
  formatting: ParagraphFormatting | undefined,
  { styles, numbering }: Pick<ReadingContext, "styles" | "numbering">,
): Pick<Paragraph, "formatting" | "listRendering"> {
  // The style is consulted just when the paragraph has no list reference of its own. With its own
  // reference, the style's indents don't hold back those of the level.
  const style = formatting?.numPr ? undefined : styles?.get(formatting?.styleId ?? "")?.pPr;
  const numPr = formatting?.numPr ?? style?.numPr;
  if (!numPr) return { formatting };
  // List number 0 means no list, and a reference without a number is treated the same way. A
  // missing level is the first one, 0.
  const { numId = 0, ilvl = 0 } = numPr;
  const level = numId === 0 ? undefined : numbering?.getLevel(numId, ilvl);
  // The reference is kept even when no level is found for it, but there is nothing to take indents
  // or a marker from.
  if (!level) return { formatting: { ...formatting, numPr } };

  // Compares with undefined, so an indent of 0 counts as set. The style's value merely blocks the
  // level's; it is not copied.
  const isOwn = (field: "indentLeft" | "indentFirstLine") =>
    (style?.[field] ?? formatting?.[field]) !== undefined;
  // `hangingIndent` goes with the first line. With a level of 720 and -360 hanging, a paragraph
  // whose own first line is 5 ends up with 720 and 5, and without the level's flag.
  const { indentLeft, indentFirstLine, hangingIndent } = level.pPr ?? {};
  return {
    formatting: {
      ...formatting,
      numPr,
      ...(!isOwn("indentLeft") && definedFields({ indentLeft })),
      ...(!isOwn("indentFirstLine") && definedFields({ indentFirstLine, hangingIndent })),
    },
    // The marker is the level's pattern until the paragraph has been counted.
    listRendering: {
      level: ilvl,
      numId,
      marker: level.lvlText,
      isBullet: level.numFmt === "bullet",
      numFmt: level.numFmt,
    },
  };
}
