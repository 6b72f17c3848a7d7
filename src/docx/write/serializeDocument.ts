/*
 * Builds the main part and the header and footer parts as whole XML texts. Blocks are written one
 * after another by serializeBlockContent, and `original` is passed along to it and puts the
 * children of the last section's properties in order. Without one, NO_ORIGINAL leaves that text as
 * it is.
 */
import type { Document, DocumentBody, HeaderFooter } from "../../model/document";
import { buildNamespaceDeclarations, IGNORABLE_PREFIXES } from "./namespaces";
import { NO_ORIGINAL } from "./original";
import { serializeSectionProperties } from "./serializeSectionProperties";
import { serializeBlockContent } from "./serializeTable";

export const XML_DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';

/** The main part of a document that was not read from a package. */
export const serializeDocument = (document: Document, original = NO_ORIGINAL): string =>
  [
    XML_DECLARATION,
    `<w:document ${buildNamespaceDeclarations()} mc:Ignorable="${IGNORABLE_PREFIXES.join(" ")}">`,
    `<w:body>${serializeDocumentBody(document.package.document, original)}</w:body>`,
    "</w:document>",
  ].join("");

/**
 * The final section properties belong to the body itself and must be its last child, behind all
 * blocks.
 */
export const serializeDocumentBody = (body: DocumentBody, original = NO_ORIGINAL): string =>
  body.content.map((block) => serializeBlockContent(block, original)).join("") +
  original.inOrder("w:sectPr", serializeSectionProperties(body.finalSectionProperties));

export function serializeHeaderFooter(
  { type, content }: HeaderFooter,
  original = NO_ORIGINAL,
): string {
  const name = type === "header" ? "w:hdr" : "w:ftr";
  const blocks = content.map((block) => serializeBlockContent(block, original)).join("");
  const start = `${XML_DECLARATION}\n<${name} ${buildNamespaceDeclarations()}>`;
  // The format wants at least one block in a header or footer, so an empty one gets an empty
  // paragraph.
  return `${start}${blocks || "<w:p><w:pPr/></w:p>"}</${name}>`;
}
