import { definedFields } from "../definedFields";
import type { BlockContent, DocumentBody } from "../document";
import type { SourceNode } from "../source";
import { buildSections } from "./buildSections";
import type { ReadBody } from "./parseDocumentBody";
import { parseSectionProperties } from "./parseSectionProperties";
import { readElementAt, type XmlElement } from "./xml";

type TextSoFar = Readonly<{
  blocks: readonly BlockContent[];
  nodes: readonly SourceNode[];
  /** The paragraph that comes next. */
  next: XmlElement;
  documentXml: string;
  entry: string;
}>;

/**
 * What has been read of a text, as a body of its own. Null where it can't end yet: a comment that goes
 * on belongs to both sides.
 */
export function takeBeginning({ blocks, nodes, next, documentXml, entry }: TextSoFar) {
  if (hasOpenComment(blocks)) return null;
  const content = [...blocks];
  const finalSectionProperties = findSection(documentXml, next);
  const end = nodes.at(-1)?.end ?? next.start;
  const { start = 0, contentStart = 0 } = next.parent ?? {};
  // Whoever writes it leaves all that follows as it is.
  const rest = { contentEnd: end, end: documentXml.length };
  return {
    body: definedFields<DocumentBody>({
      content,
      sections: buildSections(content, finalSectionProperties),
      finalSectionProperties,
    }),
    source: {
      entry,
      body: { type: "wrapper", start, contentStart, ...rest, content: [...nodes] },
    },
  } satisfies ReadBody;
}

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

/** A section is described where it ends: in its last paragraph, or at the end of the text. */
function findSection(documentXml: string, { name, start }: XmlElement) {
  const tag = `<${name.replace(/p$/, "sectPr")}`;
  const at = documentXml.indexOf(tag, start);
  const element = at < 0 ? undefined : readElementAt(documentXml, at);
  return element && parseSectionProperties(element);
}
