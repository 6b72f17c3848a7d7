import type { Comment } from "../../../../model/document";
import { getCommentText } from "../createComment";

/** In its own paragraphs. */
export const CommentText = ({ content }: Pick<Comment, "content">) => (
  <div className="docx-comment-text">
    {content.map((paragraph, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they have nothing else to go by, and never change.
      <p key={index}>{getCommentText([paragraph])}</p>
    ))}
  </div>
);
