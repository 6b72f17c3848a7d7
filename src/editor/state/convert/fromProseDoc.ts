import type { Node } from "prosemirror-model";
import { addDefinitions } from "../../../model/definitions";
import type { BlockContent, Document, DocumentBody } from "../../../model/document";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { untouchedDocs } from "./blockOrigins";
import { completeCommentRanges } from "./commentRanges";
import { type Conversion, startConversion } from "./conversion";
import { findDefinitions } from "./copiedDefinitions";
import { notesOf } from "./copiedNotes";
import { convertBlocks, convertEdits } from "./nodeToBlocks";
import { placePageBreaks } from "./pageBreaks";
import { placeSections } from "./sectionBreaks";
import { resolverOf } from "./styleResolver";

/*
 * The road from an edit to the saved file begins here. Nothing on it is written anew that the author
 * left alone, since everything knows where it comes from:
 *
 * 1. Nodes never change. One that is still there gives back the block that `toProseDoc` made it from
 *    (`blockOrigins`); an edited one still has the `_origins` that tell which blocks it was.
 * 2. What an edited paragraph shows is compared, once, with what those blocks showed (`compareContent`).
 *    What is left of them stays in the new one, and what the page does not show stays beside what it stood
 *    by (`mergeContent`). The new records know what they were made of (`source`), their texts character by
 *    character (`keptText`).
 * 3. Saving (`repackDocx`) looks that up. An untouched record is copied from the file. Of an edited one the
 *    file is taken apart (`leavesIn`): a paragraph into its characters and markers (`findInFile`), a table
 *    into what its cells hold, each in the elements around it. They are put together again as they stand in
 *    the record now, with new text in the elements of its neighbour (`wrapFragments`), and again all that the
 *    model does not know stays beside what it stood by (`joinFragments`).
 *
 * An inline is a smallest item of a paragraph, with the run, link and changes around it. In the file it is
 * made of leaves, the smallest pieces of XML, in their wrappers, the elements around them. A fragment is what
 * is written of an inline or block.
 *
 * A letter typed into "hose": the comparison finds "ho" and "se" again. The new text knows both, so
 * saving copies them as they are written and puts the "u" beside the "o", into the same element.
 *
 * A paragraph joined to the one before: the join adds its origin to those of the other (`mendJoin`). The
 * new paragraph has two sources, so saving takes the leaves from both and writes them in the place of the
 * first.
 *
 * A table row moved up: its node is still the one that was made of the row, so the table gets the old
 * row at a new place. Saving copies its text there.
 */

type BodyOnly = Readonly<{ package: Readonly<{ document: DocumentBody }> }>;

/**
 * The document that the author sees. Wherever he changed nothing it holds the very blocks that were
 * read, and apart from its body what `base` holds.
 */
export function fromProseDoc(doc: Node, base: Document): Document;
export function fromProseDoc(doc: Node): BodyOnly;
export function fromProseDoc(doc: Node, known?: Document): Document | BodyOnly {
  const base = known && withCopiedDefinitions(known, doc);
  const conversion = startConversion(doc, base);
  const content = convertDocument(doc, conversion);
  if (!base) return { package: { document: { content } } };
  const body = { ...base.package.document, content: placePageBreaks(content) };
  const document = base.originalBuffer ? placeSections(doc, body, base) : body;
  const numbering = conversion.lists?.definitions ?? base.package.numbering;
  const notes = notesOf(doc, base.package);
  return { ...base, package: { ...base.package, ...notes, document, numbering } };
}

/** Does most of that ahead, one step after the other: a book in which all has changed takes seconds. */
export const convertAhead = (doc: Node, known: Document): Generator<void> =>
  convertEdits(doc, startConversion(doc, withCopiedDefinitions(known, doc)));

const withCopiedDefinitions = (known: Document, doc: Node): Document => ({
  ...known,
  package: addDefinitions(known.package, doc.children.flatMap(findDefinitions)),
});

export const extractBlocks = (doc: Node): readonly BlockContent[] =>
  convertDocument(doc, startConversion(doc));

/** The blocks of a header or footer that was edited in a view of its own. */
export const proseDocToBlocks = (doc: Node, styles?: StyleDefinitions): readonly BlockContent[] =>
  convertDocument(doc, { ...startConversion(doc), resolver: styles && resolverOf(styles) });

function convertDocument(doc: Node, conversion: Conversion): readonly BlockContent[] {
  const untouched = untouchedDocs.get(doc);
  if (untouched) return untouched;
  return completeCommentRanges(convertBlocks(doc, conversion), conversion.changedComments);
}
