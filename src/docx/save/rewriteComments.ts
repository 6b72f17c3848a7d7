import type { Comment } from "../../model/document";
import { parseComments } from "../../model/read/parseComments";
import { findChildren } from "../../model/read/xml";
import { readElement } from "../write/readElement";
import { parentsFirst, serializeComment, serializeCommentsPart } from "../write/serializeComments";
import { declarePrefixes } from "./partText";
import { placePieces, type TextPiece } from "./placePieces";

/**
 * The comments part with the present comments. One that says what it said before keeps its text, with
 * all that the model does not know of it.
 */
export function rewriteComments(part: string, comments: readonly Comment[]): string {
  const root = readElement(part);
  if (root.contentStart === root.end) return serializeCommentsPart(comments);
  const elements = findChildren(root, "comment");
  const places = new Map(
    parseComments(part, {}).map((comment, index) => [serializeComment(comment), elements[index]]),
  );
  const pieces = comments.map((comment): TextPiece & Readonly<{ comment: Comment }> => {
    const text = serializeComment(comment);
    const place = places.get(text);
    return { comment, text: place ? part.slice(place.start, place.end) : text, place };
  });
  const added = parentsFirst(pieces.flatMap(({ comment, place }) => (place ? [] : comment)));
  const written = placePieces(
    part,
    { start: root.contentStart, end: root.contentEnd, replaced: elements },
    [
      ...pieces.filter(({ place }) => place),
      ...added.map((comment) => ({ text: serializeComment(comment) })),
    ],
  );
  const start = declarePrefixes(part.slice(0, root.contentStart), added.map(serializeComment));
  return [start, ...written, part.slice(root.contentEnd)].join("");
}
