import type { Comment } from "../../model/document";
import { parseComments } from "../../model/read/parseComments";
import { findChildren } from "../../model/read/xml";
import { readElement } from "../write/readElement";
import { parentsFirst, serializeComment, serializeCommentsPart } from "../write/serializeComments";
import { declarePrefixes } from "./partText";

/**
 * The comments part with the present comments. One that says what it said before keeps its text, with
 * all that the model does not know of it.
 */
export function rewriteComments(part: string, comments: readonly Comment[]): string {
  const root = readElement(part);
  if (root.contentStart === root.end) return serializeCommentsPart(comments);
  const known = parseComments(part, {}).map(serializeComment);
  const present = new Set(comments.map(serializeComment));
  const gone = findChildren(root, "comment").filter((_, index) => !present.has(known[index] ?? ""));
  const added = parentsFirst(
    comments.filter((comment) => !known.includes(serializeComment(comment))),
  );
  const texts = added.map(serializeComment);

  let written = part.slice(0, root.contentEnd);
  // From the last one on, so that the places of the others stay valid.
  for (const { start, end } of gone.toReversed()) {
    written = written.slice(0, start) + written.slice(end);
  }
  const head = declarePrefixes(written.slice(0, root.contentStart), texts);
  return [head, written.slice(root.contentStart), ...texts, part.slice(root.contentEnd)].join("");
}
