import { EditorState, type Transaction } from "prosemirror-state";
import { fromProseDoc } from "../editor/state/fromProseDoc";
import { toProseDoc } from "../editor/state/toProseDoc";
import type { Document } from "../model/document";
import { makeDocx } from "../model/docxFixture";
import { unzipDocx } from "../model/docxPackage";
import { parseDocx } from "../model/parseDocx";
import { type RepackOptions, repackDocx } from "./repackDocx";

// For tests: a document on its way from a package to the page and back.

export const read = async (body: string, parts?: Readonly<Record<string, string>>) =>
  parseDocx(await makeDocx(body, parts), { preloadFonts: false });

export type Edit = (tr: Transaction, at: (text: string) => number) => unknown;

/** The document after an edit made on the page; `at` finds the place before a text. */
export function edit(document: Document, change: Edit): Document {
  const { tr } = EditorState.create({ doc: toProseDoc(document) });
  change(tr, (text) => {
    let place = -1;
    tr.doc.descendants((node, pos) => {
      if (place < 0 && node.text?.includes(text)) place = pos + node.text.indexOf(text);
    });
    return place;
  });
  return fromProseDoc(tr.doc, document);
}

/** The parts of the saved package, and what stands in its body. */
export async function save(document: Document, options?: RepackOptions) {
  const { allXml, media, documentXml = "" } = await unzipDocx(await repackDocx(document, options));
  const [, body = ""] = /<w:body>(.*)<\/w:body>/s.exec(documentXml) ?? [];
  return { parts: allXml, media, documentXml, body };
}

export const p = (content: string, properties = "") => `<w:p>${properties}${content}</w:p>`;
export const r = (text: string, properties = "") => `<w:r>${properties}<w:t>${text}</w:t></w:r>`;
