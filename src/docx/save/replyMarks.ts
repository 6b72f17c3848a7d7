import type { Comment } from "../../model/document";
import { NO_ORIGINAL } from "../write/original";
import { serializeParagraphContent } from "../write/serializeParagraph";
import { findMarked } from "./withoutComments";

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
  const marked = new Set(pieces.flatMap(findMarked).map(Number));
  const added = replies.filter(({ id }) => !marked.has(id));
  const toChanges = added.filter(({ answersChange }) => answersChange);
  const toComments = added.filter(({ answersChange }) => !answersChange);
  return addToChanges(addToComments(pieces, toComments), toChanges);
}

const write = (type: "commentRangeStart" | "commentRangeEnd", { id }: Comment) =>
  serializeParagraphContent({ type, id }, NO_ORIGINAL);

/** Where the range of a comment begins, and the run that shows where it is, from its mark on. */
const START_OR_MARK =
  /<w:commentRangeStart\s[^>]*?w:id="(\d+)"[^>]*>(?:<\/w:commentRangeStart>)?|<w:commentReference\s[^>]*?w:id="(\d+)".*?<\/w:r>/gs;

function addToComments(pieces: readonly string[], replies: readonly Comment[]): readonly string[] {
  if (replies.length === 0) return pieces;
  const begun = new Set<Comment>();
  return pieces.map((piece) =>
    piece.replace(START_OR_MARK, (found: string, started?: string, shown?: string) => {
      const texts = replies
        .filter(({ parentId }) => parentId === Number(started ?? shown))
        .map((reply) => {
          // A comment may stand at a point and have no range.
          const start = begun.has(reply) ? "" : write("commentRangeStart", reply);
          begun.add(reply);
          return shown === undefined ? start : start + write("commentRangeEnd", reply);
        });
      return found + texts.join("");
    }),
  );
}

/** Changed text; a change of formatting, or of a paragraph's end, has no runs. */
const CHANGE = /<w:(ins|del)\s[^>]*?w:id="(\d+)"[^>]*(?<!\/)>(?=<w:r[\s>]).*?<\/w:\1>/gs;

function addToChanges(pieces: readonly string[], replies: readonly Comment[]): readonly string[] {
  if (replies.length === 0) return pieces;
  const waiting = new Set(replies);
  return pieces.map((piece) =>
    piece.replace(CHANGE, (found: string, _name: string, id: string) => {
      // A change may consist of several stretches: the first one is enough.
      const here = [...waiting].filter(({ parentId }) => parentId === Number(id));
      for (const reply of here) waiting.delete(reply);
      const texts = (type: Parameters<typeof write>[0]) =>
        here.map((reply) => write(type, reply)).join("");
      return texts("commentRangeStart") + found + texts("commentRangeEnd");
    }),
  );
}
