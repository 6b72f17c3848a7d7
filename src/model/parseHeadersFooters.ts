/*
 * Reads the header and footer texts that the main part's relationships point to and keys the
 * results by relationship id. For each relationship of the wanted type the text is found by file
 * name, the relationships to read it with are chosen, and `parsePart` turns it into blocks.
 * Nothing here catches a parsing error, so one malformed part ends the reading of them all.
 */
import type { DocxPackage, HeaderFooter } from "./document";
import type { RawDocxContent } from "./docxPackage";
import { getMapCaseInsensitive } from "./getMapCaseInsensitive";
import { parseBlockContent } from "./parseBlockContent";
import type { ReadingContext } from "./readingContext";
import { parseRelationships, RELATIONSHIP_TYPES } from "./relationships";
import { findChild, parseXml } from "./xml";

/** The headers and footers that the main part refers to, by the ids of its relationships. */
export function parseHeadersAndFooters(
  raw: RawDocxContent,
  context: ReadingContext,
): Required<Pick<DocxPackage, "headers" | "footers">> {
  const readAll = (type: string, texts: ReadonlyMap<string, string>, parse: typeof parseHeader) => {
    const parts = new Map<string, HeaderFooter>();
    for (const relationship of context.rels?.values() ?? []) {
      if (relationship.type !== type) continue;
      // Without a slash `lastIndexOf` gives -1 and the slice starts at 0, so "header1.xml" and
      // "/word/header1.xml" both come out as "header1.xml".
      const fileName = relationship.target.slice(relationship.target.lastIndexOf("/") + 1);
      const text = getMapCaseInsensitive(texts, fileName);
      if (text === undefined) continue;
      // A part without relationships of its own borrows those of the main part.
      const ownRels = getMapCaseInsensitive(raw.allXml, `word/_rels/${fileName}.rels`);
      // Relationship ids count only within one part, so the same id may mean another target here
      // than in the main part.
      const rels = ownRels ? parseRelationships(ownRels) : context.rels;
      parts.set(relationship.id, parse(text, { ...context, rels }, `word/${fileName}`));
    }
    return parts;
  };
  return {
    headers: readAll(RELATIONSHIP_TYPES.header, raw.headers, parseHeader),
    footers: readAll(RELATIONSHIP_TYPES.footer, raw.footers, parseFooter),
  };
}

/** Throws on malformed text, as `parseFooter` does. `entry` is where the archive holds it. */
export const parseHeader = (text: string, context: ReadingContext, entry = "") =>
  parsePart("header", text, context, entry);

export const parseFooter = (text: string, context: ReadingContext, entry = "") =>
  parsePart("footer", text, context, entry);

function parsePart(
  type: HeaderFooter["type"],
  text: string,
  context: ReadingContext,
  entry: string,
): HeaderFooter {
  const root = text ? findChild(parseXml(text), type === "header" ? "hdr" : "ftr") : undefined;
  // An empty text or a different root element gives an empty result without `source` instead of an
  // error.
  if (!root) return { type, hdrFtrType: "default", content: [] };
  const { blocks, nodes } = parseBlockContent(root, context);
  const { start, contentStart, contentEnd, end } = root;
  return {
    type,
    hdrFtrType: "default",
    content: blocks,
    source: {
      entry,
      body: { type: "wrapper", start, contentStart, contentEnd, end, content: nodes },
    },
  };
}
