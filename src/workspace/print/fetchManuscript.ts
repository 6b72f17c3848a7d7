/*
 * Fetches a DOCX, reads it to the end and then loads its fonts, which can be done only once the
 * document is there to name them. The reader reports through callbacks, and `readWhole` turns
 * these into a single promise.
 */
import { addTheRest } from "../../editor/widget/loading/addTheRest";
import { readDocx } from "../../editor/widget/loading/readDocx";
import type { Document } from "../../model/document";
import { loadDocumentFonts } from "../../model/webFonts";

/** The whole document, with its fonts in the page. */
export async function fetchManuscript(address: string): Promise<Document> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`The manuscript could not be fetched: ${response.status}`);
  const manuscript = await readWhole(await response.arrayBuffer());
  await loadDocumentFonts(manuscript);
  return manuscript;
}

const readWhole = (docx: ArrayBuffer) =>
  new Promise<Document>((resolve, reject) => {
    let beginning: Document;
    readDocx(docx, {
      onDocument(document) {
        beginning = document;
        // A mere beginning must not settle the promise; it is kept until `onRest` can join the
        // two.
        if (!document.isBeginning) resolve(document);
      },
      onRest: (rest) => resolve(addTheRest(beginning, rest)),
      onError: (message) => reject(new Error(message)),
    });
  });
