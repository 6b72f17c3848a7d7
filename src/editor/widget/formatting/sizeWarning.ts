import type { Node } from "prosemirror-model";
import { Plugin, type Transaction } from "prosemirror-state";
import type { Document } from "../../../model/document";
import { sum } from "../../../model/sum";
import { imageAttrs } from "../../schema/base/nodeAttrs";
import type { OpenDocument } from "../OpenDocument";

/** A book beyond this is still kept, but takes long to open and to save, and at four times that nothing reads it. */
const COMFORTABLE_BYTES = 2 ** 29;
const TOO_MANY_PICTURES =
  "With this picture the book is larger than 512 MB. Use smaller pictures, or divide it into several books.";

/** Tells the author at which picture the book gets too large, however it came into the text. */
export const createSizeWarning = (openDocument: OpenDocument, warn: (message: string) => void) =>
  new Plugin({
    appendTransaction(transactions, before, { doc }) {
      if (!transactions.some(bringsPicture)) return null;
      const book = openDocument.getDocument();
      const opened = book.originalBuffer?.byteLength ?? 0;
      const isComfortable = (text: Node) =>
        opened + measureNewPictures(text, book) <= COMFORTABLE_BYTES;
      if (isComfortable(before.doc) && !isComfortable(doc)) warn(TOO_MANY_PICTURES);
      return null;
    },
  });

/** Runs on every key press: looks at what was changed only. */
function bringsPicture(transaction: Transaction): boolean {
  const changed = transaction.changedRange();
  let isFound = false;
  if (changed) {
    transaction.doc.nodesBetween(changed.from, changed.to, ({ type }) => {
      isFound ||= type.name === "image";
      return !isFound;
    });
  }
  return isFound;
}

/** In bytes. One that is shown twice, or that the book was opened with, is stored once. */
function measureNewPictures(text: Node, book: Document): number {
  const sizes = new Map<string, number>();
  text.descendants((node) => {
    if (node.type.name !== "image") return;
    const { src, _picture } = imageAttrs(node);
    if (_picture) sizes.set(src, _picture.packed.data.length);
    // Just pasted: four letters of a data URL stand for three bytes.
    else if (src.startsWith("data:")) sizes.set(src, src.length * 0.75);
  });
  for (const { address } of book.package.media.values()) sizes.delete(address ?? "");
  return sum([...sizes.values()]);
}
