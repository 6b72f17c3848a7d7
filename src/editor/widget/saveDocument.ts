import { DocumentAgent } from "../../docx/agent/DocumentAgent";
import type { OpenDocument } from "./OpenDocument";

/**
 * The DOCX with everything that the author has written so far; null, and `onError`, when it can't be
 * made. Several saves may run side by side: each has the document of the moment in which it began.
 */
export async function saveDocument({
  props,
  headerFooter,
  review,
  getNewestDocument,
}: OpenDocument): Promise<Blob | null> {
  const { onSave, onError } = props;
  try {
    const document = headerFooter.addEditsTo(getNewestDocument(review.getTextToSave()));
    const docx = await new DocumentAgent(review.addCommentsTo(document)).toBlob();
    if (onSave) onSave(await docx.arrayBuffer());
    return docx;
  } catch (error) {
    onError?.(error instanceof Error ? error : new Error("Failed to save document"));
    return null;
  }
}
