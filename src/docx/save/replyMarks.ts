import type { Comment } from "../../model/document";
import { findElements } from "../../model/read/findElements";
import { NO_ORIGINAL } from "../write/original";
import { serializeParagraphContent } from "../write/serializeParagraph";
import { type Replacement, replaceStretches } from "./replaceStretches";
import { findMarked, idOf } from "./withoutComments";

/**
 * The text with new replies at the words of the comments and tracked changes that they answer: other
 * programs lose a comment that stands nowhere.
 */
export function withReplies(
  pieces: readonly string[],
  comments: readonly Comment[] = [],
): readonly string[] {
  const replies = comments.filter(({ parentId }) => parentId != null);
  if (replies.length === 0) return pieces;
  const marked = new Set(pieces.flatMap(findMarked));
  const added = replies.filter(({ id }) => !marked.has(id));
  const toChanges = added.filter(({ answersChange }) => answersChange);
  const toComments = added.filter(({ answersChange }) => !answersChange);
  return addToChanges(addToComments(pieces, toComments), toChanges);
}

const write = (type: "commentRangeStart" | "commentRangeEnd", { id }: Comment) =>
  serializeParagraphContent({ type, id }, NO_ORIGINAL);

function addToComments(pieces: readonly string[], replies: readonly Comment[]): readonly string[] {
  if (replies.length === 0) return pieces;
  const begun = new Set<Comment>();
  const start = (reply: Comment) => {
    // A comment may stand at a point and have no range.
    const isNew = !begun.has(reply);
    begun.add(reply);
    return isNew ? write("commentRangeStart", reply) : "";
  };
  return pieces.map((piece) => {
    const places = findElements(piece, /w:(?:r|commentRangeStart|commentReference)/);
    return replaceStretches(
      piece,
      places.flatMap((place) => {
        if (place.name === "w:r") return [];
        const isStart = place.name === "w:commentRangeStart";
        const texts = replies
          .filter(({ parentId }) => parentId === idOf(place))
          .map((reply) => start(reply) + (isStart ? "" : write("commentRangeEnd", reply)));
        // Behind the run that shows where the comment is.
        return insertAt((isStart ? place : (place.parent ?? place)).end, texts);
      }),
    );
  });
}

function addToChanges(pieces: readonly string[], replies: readonly Comment[]): readonly string[] {
  if (replies.length === 0) return pieces;
  const waiting = new Set(replies);
  return pieces.map((piece) =>
    replaceStretches(
      piece,
      findElements(piece, /w:(?:r|ins|del)/).flatMap((change) => {
        // A change of formatting, or of a paragraph's end, has no runs.
        const [first] = change.children;
        if (change.name === "w:r" || first?.name !== "w:r") return [];
        // A change may consist of several stretches: the first one is enough.
        const here = [...waiting].filter(({ parentId }) => parentId === idOf(change));
        for (const reply of here) waiting.delete(reply);
        const texts = (type: Parameters<typeof write>[0]) =>
          here.map((reply) => write(type, reply));
        return [
          ...insertAt(change.start, texts("commentRangeStart")),
          ...insertAt(change.end, texts("commentRangeEnd")),
        ];
      }),
    ),
  );
}

const insertAt = (at: number, texts: readonly string[]): readonly Replacement[] =>
  texts.map((xml) => ({ start: at, end: at, xml }));
