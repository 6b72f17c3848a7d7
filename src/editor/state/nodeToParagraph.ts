/*
 * Turns an editor paragraph into a paragraph of the document model. The attributes give its ids,
 * formatting and section, while the inline nodes become strands that are put together with comment
 * ranges and bookmarks. A caller that passes no conversion gets one built from this node alone.
 */
import type { Node } from "prosemirror-model";
import { definedFields } from "../../model/definedFields";
import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import { type ParagraphAttrs, paragraphAttrs } from "../schema/nodeAttrs";
import { paragraphAttrsToFormatting } from "./attrsToFormatting";
import { insertCommentRanges } from "./commentRanges";
import type { Conversion } from "./conversion";
import { numberAsInDocument } from "./editorLists";
import { extractParagraphContent } from "./paragraphContent";
import { sectionOf } from "./sectionBreaks";
import { putTogether, type Strand } from "./strands";
import { buildDocumentTrackedChangeCounts } from "./trackedChangeCounts";

/** A paragraph of which no block of the model is known. */
export function convertPMParagraph(
  node: Node,
  conversion: Conversion = buildDocumentTrackedChangeCounts(node),
): Paragraph {
  const attrs = paragraphAttrs(node);
  const { resolver } = conversion;
  // Without a resolver this is undefined, and the text is converted with no knowledge of its
  // style.
  const inherited = resolver?.resolveParagraphStyle(attrs.styleId).runFormatting;
  const strands = extractParagraphContent(node, conversion, inherited);
  return definedFields<Paragraph>({
    type: "paragraph",
    paraId: attrs.paraId || undefined,
    textId: attrs.textId || undefined,
    formatting: numberAsInDocument(
      paragraphAttrsToFormatting(attrs, resolver),
      attrs,
      conversion.lists,
    ),
    content: contentOf(strands, attrs.bookmarks ?? [], conversion),
    sectionProperties: sectionOf(attrs),
  });
}

/** The strands as content, with a range around each comment and the bookmarks around it all. */
export function contentOf(
  strands: readonly Strand[],
  bookmarks: NonNullable<ParagraphAttrs["bookmarks"]>,
  { rangedComments }: Conversion,
): ParagraphContent[] {
  // The caller's set is added to in place, so it gathers comments over all paragraphs converted
  // with it. The test is against undefined because an id of 0 counts too.
  for (const { commentId } of strands) {
    if (commentId !== undefined) rangedComments?.add(commentId);
  }
  // Ends come in the order of the starts, so bookmarks 1 and 2 give start 1, start 2, content, end
  // 1, end 2; the id pairs them.
  return [
    ...bookmarks.map(({ id, name }) => ({ type: "bookmarkStart", id, name }) as const),
    ...putTogether(insertCommentRanges(strands)),
    ...bookmarks.map(({ id }) => ({ type: "bookmarkEnd", id }) as const),
  ];
}
