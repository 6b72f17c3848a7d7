import type { Node } from "prosemirror-model";
import type { BlockContent, Document, DocumentBody } from "../../../model/document";
import { blocksOfUntouched } from "./blockOrigins";
import { closeCommentRanges, joinCommentRanges } from "./commentRanges";
import { type Conversion, startConversion } from "./conversion";
import { notesOf } from "./copiedNotes";
import { convertBlocks } from "./nodeToBlocks";
import { settlePageBreaks } from "./pageBreaks";
import { settleSections } from "./sectionBreaks";

type BodyOnly = Readonly<{ package: Readonly<{ document: DocumentBody }> }>;

/**
 * The document that the author sees. Wherever he changed nothing it holds the very blocks that were
 * read, and apart from its body what `base` holds.
 */
export function fromProseDoc(doc: Node, base: Document): Document;
export function fromProseDoc(doc: Node): BodyOnly;
export function fromProseDoc(doc: Node, base?: Document): Document | BodyOnly {
  const conversion = startConversion(doc, base);
  const content = convertDocument(doc, conversion);
  if (!base) return { package: { document: { content } } };
  const body = { ...base.package.document, content: settlePageBreaks(content) };
  const document = base.originalBuffer ? settleSections(doc, body) : body;
  const numbering = conversion.lists?.definitions ?? base.package.numbering;
  const notes = notesOf(doc, base.package);
  return { ...base, package: { ...base.package, ...notes, document, numbering } };
}

export const extractBlocks = (doc: Node): readonly BlockContent[] =>
  convertDocument(doc, startConversion(doc));

/** The blocks of a header or footer that was edited in a view of its own. */
export const proseDocToBlocks = extractBlocks;

function convertDocument(doc: Node, conversion: Conversion): readonly BlockContent[] {
  const untouched = blocksOfUntouched(doc);
  if (untouched) return untouched;
  const { rangedComments, cutComments } = conversion;
  const blocks = joinCommentRanges(convertBlocks(doc, conversion), rangedComments);
  return closeCommentRanges(blocks, cutComments);
}
