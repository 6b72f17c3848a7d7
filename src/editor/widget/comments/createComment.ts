import type { Comment } from "../../../model/document";
import { takeRevisionId } from "../../state/changes/revisions";

export const createComment = (
  text: string,
  author: string,
  answered?: Pick<Comment, "parentId" | "answersChange">,
): Comment => ({
  id: takeRevisionId(),
  author,
  date: new Date().toISOString(),
  content: [
    {
      type: "paragraph",
      formatting: {},
      content: [{ type: "run", formatting: {}, content: [{ type: "text", text }] }],
    },
  ],
  ...answered,
});

export const getCommentText = (paragraphs: Comment["content"] = []): string =>
  paragraphs
    .flatMap(({ content }) => content)
    .flatMap((item) => (item.type === "run" ? item.content : []))
    .map((item) => (item.type === "text" ? item.text : ""))
    .join("");
