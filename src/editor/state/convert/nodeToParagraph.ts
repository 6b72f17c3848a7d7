/*
 * Builds a paragraph record from a node alone, for text that has no earlier record to preserve.
 * Attributes become formatting and section properties, while the inline nodes become strands that
 * are put together again with comment ranges and bookmarks around them. On the way the
 * conversion's shared set of ranged comments is filled.
 */
import type { Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import type { Paragraph, ParagraphContent } from "../../../model/paragraph";
import { putTogether, type Strand } from "../../../model/strands";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { insertCommentRanges } from "./commentRanges";
import type { Conversion } from "./conversion";
import { numberAsInDocument, withoutListIndents } from "./editorLists";
import { extractParagraphContent } from "./nodesToInline";
import { paragraphAttrsToFormatting } from "./paragraphFormatting";
import { sectionOf } from "./sectionBreaks";

/** A paragraph of which no block of the model is known. */
export function convertPMParagraph(node: Node, conversion: Conversion): Paragraph {
  const { resolver, lists, isMove } = conversion;
  // Serves twice: as the default text format of a new paragraph, and as what its runs inherit.
  // Without a resolver both are unset.
  const inherited = resolver?.resolveParagraphStyle(node.attrs.styleId).runFormatting;
  const attrs = paragraphAttrs(node);
  // What the next text would look like only counts as long as there is none.
  const isNewText = node.childCount > 0 && !attrs._originalFormatting;
  const shown = isNewText ? { ...attrs, defaultTextFormatting: inherited ?? null } : attrs;
  const strands = extractParagraphContent(node, { isMove, inherited });
  // A paragraph whose id is repeated gives up both ids, as two paragraphs must not share them.
  const isCopy = conversion.isRepeatedId(attrs.paraId);
  return definedFields<Paragraph>({
    type: "paragraph",
    paraId: (!isCopy && attrs.paraId) || undefined,
    textId: (!isCopy && attrs.textId) || undefined,
    formatting: withoutListIndents(
      numberAsInDocument(paragraphAttrsToFormatting(shown, resolver), attrs, lists),
      lists,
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
  // Compared with undefined, so that a comment with id 0 counts too.
  for (const { commentId } of strands) {
    if (commentId !== undefined) rangedComments.add(commentId);
  }
  // Bookmarks a and b give start a, start b, the content, end a, end b.
  return [
    ...bookmarks.map(({ id, name }) => ({ type: "bookmarkStart", id, name }) as const),
    ...putTogether(insertCommentRanges(strands)),
    ...bookmarks.map(({ id }) => ({ type: "bookmarkEnd", id }) as const),
  ];
}
