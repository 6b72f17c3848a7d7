import { definedFields } from "../../model/definedFields";
import type { BlockContent, Document } from "../../model/document";
import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import { withSources } from "../../model/source";
import { updateRecord } from "../../model/updateRecord";
import type { DocumentCommand, DocumentRange } from "./documentCommand";
import { cloneDocument, editParagraph, findParagraph } from "./editBody";
import {
  deleteTextInParagraph,
  getParagraphText,
  insertTextAtOffset,
  replaceTextInParagraph,
  splitContent,
} from "./editParagraphText";

export const executeInsertText = (
  document: Document,
  { position, text, formatting }: DocumentCommand<"insertText">,
): Document =>
  editParagraph(document, position.paragraphIndex, (paragraph) => ({
    content: insertTextAtOffset(paragraph, position.offset, text, formatting),
  }));

export const executeReplaceText = (
  document: Document,
  { range, text, formatting }: DocumentCommand<"replaceText">,
): Document =>
  editRange(document, range, (paragraph, start, end) =>
    replaceTextInParagraph(paragraph, start, end, text, formatting),
  );

export const executeDeleteText = (
  document: Document,
  { range }: DocumentCommand<"deleteText">,
): Document => editRange(document, range, deleteTextInParagraph);

/**
 * Edits the text of a range. Where that reaches over several paragraphs, `edit` gets its part of the
 * first one, to which then comes what is left of the last one.
 */
function editRange(
  document: Document,
  { start, end }: DocumentRange,
  edit: (paragraph: Paragraph, startOffset: number, endOffset: number) => ParagraphContent[],
): Document {
  if (start.paragraphIndex === end.paragraphIndex) {
    return editParagraph(document, start.paragraphIndex, (paragraph) => ({
      content: edit(paragraph, start.offset, end.offset),
    }));
  }
  const first = findParagraph(document, start.paragraphIndex).paragraph;
  const last = findParagraph(document, end.paragraphIndex).paragraph;
  return joinParagraphs(document, {
    paragraphIndex: start.paragraphIndex,
    count: end.paragraphIndex - start.paragraphIndex,
    join: () => [
      ...edit(first, start.offset, getParagraphText(first).length),
      ...deleteTextInParagraph(last, 0, end.offset),
    ],
  });
}

export const executeMergeParagraphs = (
  document: Document,
  { paragraphIndex, count }: DocumentCommand<"mergeParagraphs">,
): Document =>
  joinParagraphs(document, {
    paragraphIndex,
    count,
    join: (paragraphs) => paragraphs.flatMap(({ content }) => content),
  });

type Joining = Readonly<{
  paragraphIndex: number;
  /** How many of the next paragraphs go, as far as there are any. */
  count: number;
  /** Makes the content of the one that stays out of them all. */
  join: (paragraphs: readonly Paragraph[]) => ParagraphContent[];
}>;

/** Makes one paragraph of several. Tables that stood among them stand behind it. */
function joinParagraphs(document: Document, { paragraphIndex, count, join }: Joining): Document {
  const { paragraph, blockIndex } = findParagraph(document, paragraphIndex);
  const blocks = document.package.document.content;
  const joined = [paragraph];
  const between: BlockContent[] = [];
  let next = blockIndex + 1;
  for (; joined.length <= count && next < blocks.length; next++) {
    const block = blocks[next]!;
    if (block.type === "paragraph") joined.push(block);
    else between.push(block);
  }
  const edited = updateRecord(paragraph, {
    content: join(joined),
    // The end of a section stands in its last paragraph and must not go with that.
    sectionProperties: joined.at(-1)?.sectionProperties ?? paragraph.sectionProperties,
  });
  return cloneDocument(
    document,
    blocks.toSpliced(blockIndex, next - blockIndex, withSources(edited, joined), ...between),
  );
}

export function executeInsertParagraphBreak(
  document: Document,
  { position }: DocumentCommand<"insertParagraphBreak" | "splitParagraph">,
): Document {
  const { paragraph, blockIndex } = findParagraph(document, position.paragraphIndex);
  const { formatting, sectionProperties } = paragraph;
  const [before, behind] = splitContent(paragraph, position.offset);
  const first = updateRecord(paragraph, { content: before, sectionProperties: undefined });
  const second = definedFields<Paragraph>({
    type: "paragraph",
    formatting,
    content: behind,
    // A section ends with its last paragraph.
    sectionProperties,
  });
  const pieces = [first, withSources(second, [paragraph])];
  return cloneDocument(
    document,
    document.package.document.content.toSpliced(blockIndex, 1, ...pieces),
  );
}

export const executeSplitParagraph = executeInsertParagraphBreak;
