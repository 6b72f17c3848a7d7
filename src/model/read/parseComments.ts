import { definedFields } from "../definedFields";
import type { Comment } from "../document";
import { parseParagraph } from "./parseParagraph";
import type { ReadingContext } from "./readingContext";
import { integerAttribute } from "./readProperties";
import { findChild, findChildren, getAttribute, parseXml, type XmlElement } from "./xml";

/** The comments in the order of the file, replies among them. Throws on malformed text. */
export function parseComments(commentsXml: string | undefined, context: ReadingContext): Comment[] {
  const root = commentsXml ? findChild(parseXml(commentsXml), "comments") : undefined;
  // Without the numbering no paragraph of a comment becomes a list item.
  const textContext = { ...context, numbering: undefined };
  return findChildren(root, "comment").map((comment) => parseComment(comment, textContext));
}

const parseComment = (comment: XmlElement, context: ReadingContext): Comment =>
  definedFields<Comment>({
    id: parseCommentId(comment),
    author: getAttribute(comment, "w", "author") ?? "Unknown",
    initials: getAttribute(comment, "w", "initials"),
    date: getAttribute(comment, "w", "date"),
    content: findChildren(comment, "p").map((paragraph) => parseParagraph(paragraph, context)),
  });

/** An id that is no number is one that no range in the text refers to. */
const parseCommentId = (comment: XmlElement) =>
  getAttribute(comment, "w", "id") === undefined ? 0 : (integerAttribute(comment, "id") ?? -1);
