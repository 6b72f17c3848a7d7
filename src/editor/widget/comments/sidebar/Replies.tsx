/*
 * Lists the replies of a thread under its card, with a count of those left out while the card is
 * closed.
 */
import type { Comment } from "../../../../model/document";
import { CardHeader } from "./CardHeader";
import { CommentText } from "./CommentText";

interface RepliesProps {
  replies: readonly Comment[];
  isExpanded: boolean;
}

/** All of them on the open card, else the last one in short. */
export function Replies({ replies, isExpanded }: RepliesProps) {
  // Of three replies on a closed card, 2 are hidden, so the slice starts at the last one and the
  // line below reads "2 more replies". With no replies, the lower bound keeps the count at 0.
  const hidden = isExpanded ? 0 : Math.max(replies.length - 1, 0);
  return (
    <>
      {replies.slice(hidden).map(({ id, author, date, content }) => (
        <div key={id} className="docx-comment-reply">
          <CardHeader author={author} date={date} isReply />
          <CommentText content={content} />
        </div>
      ))}
      {hidden > 0 && (
        <small className="docx-more-replies">
          {hidden} more {hidden === 1 ? "reply" : "replies"}
        </small>
      )}
    </>
  );
}
