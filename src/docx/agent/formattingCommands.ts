/*
 * Changes how text and paragraphs look and returns a new document each time. Work on a single
 * paragraph goes through `editParagraph`, while text formatting over several paragraphs walks the
 * body once and passes untouched blocks on as the same records. A change of numbering also
 * recomputes the list marker stored with the paragraph, so that both agree.
 */
import type { Document } from "../../model/document";
import type { NumberingReference } from "../../model/formatting";
import type { NumberingDefinitions } from "../../model/numberingDefinitions";
import { createNumberingMap } from "../../model/numberingMap";
import type { ListRendering } from "../../model/paragraph";
import { updateRecord } from "../../model/updateRecord";
import type { DocumentCommand } from "./documentCommand";
import { cloneDocument, editParagraph } from "./editBody";
import { applyFormattingInParagraph, getParagraphText } from "./editParagraphText";

export function executeFormatText(
  document: Document,
  { range: { start, end }, formatting }: DocumentCommand<"formatText">,
): Document {
  if (start.paragraphIndex === end.paragraphIndex) {
    return editParagraph(document, start.paragraphIndex, (paragraph) => ({
      content: applyFormattingInParagraph(paragraph, start.offset, end.offset, formatting),
    }));
  }
  // In one pass, since the range may be the whole book.
  let next = 0;
  // `next` counts paragraphs only, so tables between them neither shift the indexes nor get
  // formatted. An end index beyond the last paragraph is no error here; the walk just runs out of
  // blocks.
  const content = document.package.document.content.map((block) => {
    if (block.type !== "paragraph") return block;
    const index = next++;
    if (index < start.paragraphIndex || index > end.paragraphIndex) return block;
    const from = index === start.paragraphIndex ? start.offset : 0;
    // With a range from [0, 1] to [9, 1] over "ab" and "cd", the first gets 1 to 2 and the second,
    // not being paragraph 9, its full 0 to 2.
    const to = index === end.paragraphIndex ? end.offset : getParagraphText(block).length;
    return updateRecord(block, {
      content: applyFormattingInParagraph(block, from, to, formatting),
    });
  });
  return cloneDocument(document, content);
}

/**
 * The presence of the `numPr` key decides, not its value: present but undefined clears the list
 * rendering, absent leaves it as it was.
 */
export const executeFormatParagraph = (
  document: Document,
  { paragraphIndex, formatting }: DocumentCommand<"formatParagraph">,
): Document =>
  editParagraph(document, paragraphIndex, (paragraph) => ({
    formatting: updateRecord(paragraph.formatting ?? {}, formatting),
    ...("numPr" in formatting && {
      listRendering: renderList(formatting.numPr, document.package.numbering),
    }),
  }));

/** Nothing for a paragraph outside lists. */
function renderList(
  { numId, ilvl: level = 0 }: NumberingReference = {},
  numbering: NumberingDefinitions,
): ListRendering | undefined {
  if (!numId) return undefined;
  const definition = createNumberingMap(numbering).getLevel(numId, level);
  // The editor makes lists that no document defines yet: number 1 has bullets, all others numbers.
  const isBullet = definition ? definition.numFmt === "bullet" : numId === 1;
  // An empty `lvlText` also falls back to the default marker, because of `||`.
  return {
    level,
    numId,
    marker: definition?.lvlText || (isBullet ? "•" : "1."),
    isBullet,
    numFmt: definition?.numFmt ?? (isBullet ? "bullet" : "decimal"),
  };
}

export const executeApplyStyle = (
  document: Document,
  { paragraphIndex, styleId }: DocumentCommand<"applyStyle">,
): Document =>
  editParagraph(document, paragraphIndex, ({ formatting }) => ({
    formatting: updateRecord(formatting ?? {}, { styleId }),
  }));
