import { definedFields } from "../definedFields";
import type { Comment } from "../document";
import { findChildren, getAttribute, parseXmlDocument, type XmlElement } from "./xml";

/** The part that ties comments together; it names each by the id of its last paragraph. */
export const THREADS = "word/commentsExtended.xml";

/** The comments with what that part says of them. Without it, or when it is damaged, they stand alone. */
export function addThreads(
  comments: readonly Comment[],
  threadsXml: string | undefined,
): readonly Comment[] {
  const root = threadsXml ? parseXmlDocument(threadsXml) : undefined;
  const entries = new Map(
    findChildren(root, "commentEx").map((entry) => [entryNameOf(entry), entry]),
  );
  if (entries.size === 0) return comments;

  const byName = new Map(comments.map((comment) => [threadNameOf(comment), comment]));
  const entryOf = (comment: Comment) => entries.get(threadNameOf(comment) ?? "");
  const findFirst = firstOfThread((comment) => {
    const parent = entryNameOf(entryOf(comment), "paraIdParent");
    return parent ? byName.get(parent) : undefined;
  });
  return comments.map((comment) => {
    const first = findFirst(comment);
    const done = /^(1|true|on)$/.test(getAttribute(entryOf(comment), "w15", "done") ?? "");
    return definedFields<Comment>({
      ...comment,
      parentId: first === comment ? undefined : first.id,
      done: done || undefined,
    });
  });
}

/** The name by which the part knows a comment. */
export const threadNameOf = ({ content }: Pick<Comment, "content">): string | undefined =>
  content.at(-1)?.paraId?.toUpperCase();

/** Names are hexadecimal numbers, in letters of either case. */
export const entryNameOf = (entry: XmlElement | undefined, attribute = "paraId") =>
  getAttribute(entry, "w15", attribute)?.toUpperCase();

/** Some programs let replies answer replies, and a damaged file may let them answer in a circle. */
function firstOfThread(parentOf: (comment: Comment) => Comment | undefined) {
  const known = new Map<Comment, Comment>();
  return (comment: Comment): Comment => {
    const path = new Set<Comment>();
    let at = comment;
    while (!known.has(at) && !path.has(at)) {
      path.add(at);
      at = parentOf(at) ?? at;
    }
    const first = known.get(at) ?? at;
    for (const member of path) known.set(member, first);
    return first;
  };
}
