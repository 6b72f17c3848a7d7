/*
 * Keeps a book's unsent comment on disk, filed under a subject made from the book's id and under
 * the window that wrote it. Failures are logged and not passed on to the editor.
 */
import type { UnsentComment, UnsentComments } from "../../editor/widget/comments/unsentComment";
import { windowName } from "../../services/endpoints/knownTexts";
import { logger } from "../../services/logger";
import { findUnsent, forgetUnsent, keepUnsent } from "../../services/unsentWork";

/** On this machine's disk, like all that the service has not got yet. */
export function unsentCommentsOf(bookId: string): UnsentComments {
  const subject = `comment ${bookId}`;
  return {
    find: async () => {
      const all = (await findUnsent(subject).catch(warn)) ?? [];
      // This window's own comment comes first; otherwise the first one that another window has
      // left is taken.
      const left = all.find(({ window }) => window === windowName) ?? all[0];
      if (!left) return null;
      if (left.window !== windowName) {
        await keepUnsent(subject, left.parts).catch(warn);
        await forgetUnsent(subject, left.window).catch(warn);
      }
      return left.parts.comment as UnsentComment;
    },
    keep: (comment) => {
      // Null means that nothing is left to send. The caller doesn't wait for the disk.
      (comment ? keepUnsent(subject, { comment }) : forgetUnsent(subject)).catch(warn);
    },
  };
}

const warn = (error: unknown) => {
  logger.warn("[comments] This machine could not keep the comment", { reason: String(error) });
};
