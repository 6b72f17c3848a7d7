import { definedFields } from "../definedFields";
import type { BlockContent, DocumentBody } from "../document";
import { getParagraphFullText } from "../paragraphText";
import { sum } from "../sum";
import { buildSections } from "./buildSections";
import type { BlockReader } from "./parseBlockContent";
import type { ReadBody } from "./parseDocumentBody";
import { parseSectionProperties } from "./parseSectionProperties";
import { readElementAt, type XmlElement } from "./xml";

// More than a window shows: so many blocks, or so many characters of long ones.
const MANY_BLOCKS = 60;
const MANY_CHARACTERS = 4000;

type BodyReading = Readonly<{ reader: BlockReader; documentXml: string; entry: string }>;

/**
 * Hands over the first pages of a text as a body of their own, once they have been read. The function
 * that comes back is to be called with each paragraph of the body before that is read.
 */
export function watchForBeginning(
  { reader, documentXml, entry }: BodyReading,
  onBeginning: (beginning: ReadBody) => void,
): (next: XmlElement) => void {
  let nextTry = 1;
  return (next) => {
    const { blocks, nodes } = reader.soFar;
    if (blocks.length < nextTry) return;
    // A comment that goes on would belong to both parts.
    const canEnd = isLong(blocks) && !hasOpenComment(blocks);
    nextTry = canEnd ? Number.POSITIVE_INFINITY : 1.2 * blocks.length;
    if (!canEnd) return;

    const content = [...blocks];
    const finalSectionProperties = findSection(documentXml, next);
    const { start = 0, contentStart = 0 } = next.parent ?? {};
    // Whoever writes it leaves all that follows as it is.
    const wrapper = { start, contentStart, contentEnd: next.start, end: documentXml.length };
    onBeginning({
      body: definedFields<DocumentBody>({
        content,
        sections: buildSections(content, finalSectionProperties),
        finalSectionProperties,
      }),
      source: { entry, body: { type: "wrapper", ...wrapper, content: [...nodes] } },
    });
  };
}

const isLong = (blocks: readonly BlockContent[]) =>
  blocks.length >= MANY_BLOCKS || sum(blocks.map(countCharacters)) >= MANY_CHARACTERS;

const countCharacters = (block: BlockContent) =>
  block.type === "paragraph" ? getParagraphFullText(block).length : 0;

function hasOpenComment(blocks: readonly BlockContent[]): boolean {
  const open = new Set<number>();
  for (const block of blocks) {
    if (block.type !== "paragraph") continue;
    for (const item of block.content) {
      if (item.type === "commentRangeStart") open.add(item.id);
      if (item.type === "commentRangeEnd") open.delete(item.id);
    }
  }
  return open.size > 0;
}

/** A section is described where it ends: in its last paragraph, or behind the text. */
function findSection(documentXml: string, { name, start }: XmlElement) {
  const at = documentXml.indexOf(`<${name.replace(/p$/, "sectPr")}`, start);
  const element = at < 0 ? undefined : readElementAt(documentXml, at);
  return element && parseSectionProperties(element);
}
