import type { Node } from "prosemirror-model";
import { Plugin, type Transaction } from "prosemirror-state";
import { sum } from "../../../model/sum";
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
      const opened = openDocument.getDocument().originalBuffer?.byteLength ?? 0;
      const isComfortable = (text: Node) => opened + measureNewPictures(text) <= COMFORTABLE_BYTES;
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

/** In bytes. Those that the book was opened with bring no data, and one that is shown twice is stored once. */
function measureNewPictures(text: Node): number {
  const sources = new Set<string>();
  text.descendants(({ type, attrs }) => {
    if (type.name === "image" && attrs.src?.startsWith("data:")) sources.add(attrs.src);
  });
  // Four letters of a data URL stand for three bytes.
  return sum([...sources].map((src) => src.length * 0.75));
}
