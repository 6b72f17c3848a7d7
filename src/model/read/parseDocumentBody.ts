import { definedFields } from "../definedFields";
import type { DocumentBody } from "../document";
import type { PartSource } from "../source";
import { buildSections } from "./buildSections";
import { BlockReader, holderOf } from "./parseBlockContent";
import { parseSectionProperties } from "./parseSectionProperties";
import type { ReadingContext } from "./readingContext";
import { watchForBeginning } from "./watchForBeginning";
import { findChild, parseXml, type XmlElement } from "./xml";

export type ReadBody = Readonly<{ body: DocumentBody; source: PartSource }>;

/**
 * Reads the main part, which the archive holds as `entry`. Throws when that is no text document.
 * `onBeginning` receives the first pages of a long text while the others are still to be read.
 */
export function parseDocumentBody(
  documentXml: string,
  context: ReadingContext,
  entry: string,
  onBeginning?: (beginning: ReadBody) => void,
): ReadBody {
  const reader = new BlockReader(context);
  const notice = onBeginning && watchForBeginning({ reader, documentXml, entry }, onBeginning);
  // Each block is read as soon as it ends and then let go: the tree of a whole book is many times
  // as large as its text.
  if (!documentXml) throw new Error(NO_TEXT);
  const root = parseXml(documentXml, (element) => {
    const { parent } = element;
    if (!parent || parent !== bodyOf(parent.parent)) return false;
    if (element.localName === "p") notice?.(element);
    reader.read(element);
    return element.localName !== "sectPr";
  });
  const body = bodyOf(findChild(root, "document"));
  if (!body) throw new Error(NO_TEXT);

  const { blocks, nodes } = reader.end();
  const section = findChild(body, "sectPr");
  const finalSectionProperties = section && parseSectionProperties(section);
  return {
    body: definedFields<DocumentBody>({
      content: blocks,
      sections: buildSections(blocks, finalSectionProperties),
      finalSectionProperties,
    }),
    source: { entry, body: holderOf("wrapper", nodes, body) },
  };
}

const NO_TEXT = "there is no text in the file; fetch it once more, or open an older copy";

const bodyOf = (document: XmlElement | null | undefined) =>
  document?.localName === "document" && !document.parent ? findChild(document, "body") : undefined;
