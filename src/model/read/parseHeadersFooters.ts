/*
 * Goes through the relationships in the context once for headers and once for footers, and reads
 * the part that each one points to. Targets are resolved against the main part's path, and the
 * body of a part goes through the same block parser as other content. The results are keyed by
 * relationship id.
 */
import type { DocxPackage, HeaderFooter } from "../document";
import { type RawDocxContent, relationshipsPathOf } from "./docxPackage";
import { getMapCaseInsensitive } from "./getMapCaseInsensitive";
import { holderOf, parseBlockContent } from "./parseBlockContent";
import type { ReadingContext } from "./readingContext";
import { isOfKind, parseRelationships, targetPathOf } from "./relationships";
import { findChild, parseXml } from "./xml";

type Package = Pick<RawDocxContent, "mainPart" | "allXml">;

/**
 * The headers and footers that the main part refers to, by the ids of its relationships. Throws on
 * malformed text.
 */
export const parseHeadersAndFooters = (
  parts: Package,
  context: ReadingContext,
): Required<Pick<DocxPackage, "headers" | "footers">> => ({
  headers: parseAll("header", parts, context),
  footers: parseAll("footer", parts, context),
});

function parseAll(
  type: HeaderFooter["type"],
  { mainPart = "", allXml }: Package,
  context: ReadingContext,
): ReadonlyMap<string, HeaderFooter> {
  const records = new Map<string, HeaderFooter>();
  for (const relationship of context.rels?.values() ?? []) {
    if (!isOfKind(relationship, type)) continue;
    const path = targetPathOf(mainPart, relationship.target);
    const text = getMapCaseInsensitive(allXml, path);
    // A target missing from the package gets no entry, whereas an empty text goes on and gives a
    // record without content.
    if (text === undefined) continue;
    // A part without relationships of its own borrows those of the main part.
    const ownRels = getMapCaseInsensitive(allXml, relationshipsPathOf(path));
    const rels = ownRels ? parseRelationships(ownRels) : context.rels;
    // The context is copied with the part's relationships, so ids inside it resolve there and the
    // caller's context stays unchanged.
    records.set(relationship.id, parseHeaderFooter(type, text, { ...context, rels }, path));
  }
  return records;
}

function parseHeaderFooter(
  type: HeaderFooter["type"],
  text: string,
  context: ReadingContext,
  entry: string,
): HeaderFooter {
  const root = text ? findChild(parseXml(text), type === "header" ? "hdr" : "ftr") : undefined;
  // Empty text or an unexpected root gives an empty record without a source.
  if (!root) return { type, hdrFtrType: "default", content: [] };
  const { blocks, nodes } = parseBlockContent(root, context);
  return {
    type,
    hdrFtrType: "default",
    content: blocks,
    source: { entry, body: holderOf("wrapper", nodes, root) },
  };
}
