import type { Comment } from "../../../model/document";
import { getCommentText } from "./createComment";
import type { TrackedChangeEntry } from "./extractTrackedChanges";

// A file does not say which comment answers another and which is resolved, and gives them new ids. So
// that a saved book opens with the threads that it had, they are remembered as long as the page lives.

interface SavedThread {
  readonly done: boolean;
  /** What it answers. */
  readonly parent: string | undefined;
}

const savedThreads = new Map<string, SavedThread>();

/** To be called with what is written into a file. */
export function rememberThreads(
  comments: readonly Comment[],
  changes: readonly TrackedChangeEntry[],
): void {
  const names = new Map<number, string>();
  for (const change of changes) names.set(change.revisionId, nameChange(change));
  for (const comment of comments) names.set(comment.id, nameComment(comment));
  for (const comment of comments) {
    const { parentId, done = false, date } = comment;
    // Without a date it could be one of another book.
    if (date) {
      const parent = parentId === undefined ? undefined : names.get(parentId);
      savedThreads.set(nameComment(comment), { done, parent });
    }
  }
}

/** The comments of a file that was just read, as they were when it was saved. */
export function restoreThreads(
  comments: readonly Comment[],
  changes: readonly TrackedChangeEntry[],
): readonly Comment[] {
  const ids = new Map<string | undefined, number>();
  for (const change of changes) ids.set(nameChange(change), change.revisionId);
  for (const comment of comments) ids.set(nameComment(comment), comment.id);
  const restored = comments.map((comment) => {
    const { done, parent } = savedThreads.get(nameComment(comment)) ?? {};
    const parentId = ids.get(parent);
    if (!done && parentId === undefined) return comment;
    return { ...comment, ...(done && { done }), ...(parentId !== undefined && { parentId }) };
  });
  return restored.some((comment, index) => comment !== comments[index]) ? restored : comments;
}

const nameComment = ({ author, date, content }: Comment) =>
  // Files keep no line breaks within a text.
  JSON.stringify([author, date, getCommentText(content).replace(/\s+/g, " ").trim()]);

const nameChange = ({ type, author, date, text }: TrackedChangeEntry) =>
  JSON.stringify([type, author, date, text]);
