import type { BlockContent, Document, DocumentBody } from "../../model/document";
import type { Paragraph } from "../../model/paragraph";
import { updateRecord } from "../../model/updateRecord";

/**
 * A new document with the same records, or with other blocks. Records never change in place, so that
 * sharing them costs nothing and the blocks that stay are known to be untouched.
 */
export function cloneDocument(
  document: Document,
  content: readonly BlockContent[] = document.package.document.content,
): Document {
  const body = { ...document.package.document, content };
  return { ...document, package: { ...document.package, document: body } };
}

/** The document with one paragraph of the body changed; throws when there is no such paragraph. */
export function editParagraph(
  document: Document,
  paragraphIndex: number,
  edit: (paragraph: Paragraph) => Partial<Paragraph>,
): Document {
  const { paragraph, blockIndex } = findParagraph(document, paragraphIndex);
  const edited = updateRecord(paragraph, edit(paragraph));
  return cloneDocument(document, document.package.document.content.with(blockIndex, edited));
}

export function findParagraph(
  { package: { document: body } }: Document,
  paragraphIndex: number,
): Readonly<{ paragraph: Paragraph; blockIndex: number }> {
  const blockIndex = getBlockIndexForParagraph(body, paragraphIndex);
  const paragraph = body.content[blockIndex];
  if (paragraph?.type !== "paragraph") {
    throw new Error(`Paragraph index ${paragraphIndex} not found`);
  }
  return { paragraph, blockIndex };
}

/** The place among all blocks of the body; -1 when there is no such paragraph. */
export function getBlockIndexForParagraph({ content }: DocumentBody, paragraphIndex: number) {
  let index = 0;
  return content.findIndex((block) => block.type === "paragraph" && index++ === paragraphIndex);
}
