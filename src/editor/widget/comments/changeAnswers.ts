import type { Comment } from "../../../model/document";
import { getCommentText } from "./createComment";
import type { TrackedChangeEntry } from "./extractTrackedChanges";

// A file says which comment answers another one, but has no place for those that answer a tracked
// change. So that a saved book opens with them, they are remembered as long as the page lives.

/** By the name of a comment, that of the change which it answers. */
const answeredChanges = new Map<string, string>();

/** To be called with what is written into a file. */
export function rememberAnswers(
  comments: readonly Comment[],
  changes: readonly TrackedChangeEntry[],
): void {
  for (const comment of comments) {
    const change = changes.find(({ revisionId }) => revisionId === comment.parentId);
    // Without a date it could be one of another book.
    if (!change || !comment.answersChange || !comment.date) continue;
    answeredChanges.set(nameComment(comment), nameChange(change));
  }
}

/** The comments of a file that was just read, with what they answered when it was saved. */
export function restoreAnswers(
  comments: readonly Comment[],
  changes: readonly TrackedChangeEntry[],
): readonly Comment[] {
  if (answeredChanges.size === 0) return comments;
  const ids = new Map(changes.map((change) => [nameChange(change), change.revisionId]));
  const restored = comments.map((comment): Comment => {
    const parentId = ids.get(answeredChanges.get(nameComment(comment)) ?? "");
    return parentId === undefined ? comment : { ...comment, parentId, answersChange: true };
  });
  return restored.some((comment, index) => comment !== comments[index]) ? restored : comments;
}

/** Tells it from all others, also after a save. */
export const nameComment = ({ author, date, content }: Comment) =>
  // Files keep no line breaks within a text.
  JSON.stringify([author, date, getCommentText(content).replace(/\s+/g, " ").trim()]);

export const nameChange = ({ type, author, date, text }: TrackedChangeEntry) =>
  JSON.stringify([type, author, date, text]);
