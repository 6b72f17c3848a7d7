import type { Comment } from "../../model/document";
import { addThreads, entryNameOf, threadNameOf } from "../../model/read/commentThreads";
import { parseComments } from "../../model/read/parseComments";
import { findChildren, parseXmlDocument } from "../../model/read/xml";
import { buildNamespaceDeclarations, NAMESPACES } from "../write/namespaces";
import { XML_DECLARATION } from "../write/serializeDocument";
import { element } from "../write/xmlText";
import { carryEditOver } from "./carryEditOver";
import { nameComments } from "./nameComments";

type CommentParts = Readonly<{
  commentsXml: string | undefined;
  /** Which comments answer others and which are resolved; most packages lack it. */
  threadsXml: string | undefined;
}>;

/**
 * The two parts with the present threads. `commentsXml` holds the present comments already, while
 * `before` are the parts of the file.
 */
export function tieThreads(
  comments: readonly Comment[],
  commentsXml: string,
  before: CommentParts,
): CommentParts & Readonly<{ commentsXml: string }> {
  const tied = findTied(comments);
  const named = nameComments(commentsXml, tied);
  const contents = new Map(parseComments(named, {}).map(({ id, content }) => [id, content]));
  const present = comments.map((comment) => ({
    ...comment,
    content: contents.get(comment.id) ?? [],
  }));
  const old = addThreads(parseComments(before.commentsXml, {}), before.threadsXml);
  const threadsXml = rewriteThreads(before.threadsXml, {
    old: describeThreads(old),
    present: describeThreads(present),
    tied: new Set(present.filter(({ id }) => tied.has(id)).map(threadNameOf)),
  });
  return { commentsXml: named, threadsXml };
}

/** The ids of the comments that are resolved, answer others or are answered. */
const findTied = (comments: readonly Comment[]): ReadonlySet<number> =>
  new Set(
    comments.flatMap((comment) => {
      const parent = findParent(comment, comments);
      return parent ? [parent.id, comment.id] : comment.done ? comment.id : [];
    }),
  );

const findParent = ({ parentId, answersChange }: Comment, comments: readonly Comment[]) =>
  parentId == null || answersChange ? undefined : comments.find(({ id }) => id === parentId);

type Entries = ReadonlyMap<string, string>;

/** What the part has to say of each comment, by the comment's name. A thread is resolved as a whole. */
const describeThreads = (comments: readonly Comment[]): Entries =>
  new Map(
    comments.flatMap((comment) => {
      const parent = findParent(comment, comments);
      const name = threadNameOf(comment);
      const entry = element("w15:commentEx", {
        "w15:paraId": name,
        "w15:paraIdParent": parent && threadNameOf(parent),
        "w15:done": (parent ?? comment).done ? 1 : 0,
      });
      return name ? [[name, entry]] : [];
    }),
  );

type Threads = Readonly<{ old: Entries; present: Entries; tied: ReadonlySet<string | undefined> }>;

/** Changes only the entries of comments of which there is something else to say now. */
function rewriteThreads(part: string | undefined, { old, present, tied }: Threads) {
  const root = part ? parseXmlDocument(part) : undefined;
  const entries = findChildren(root, "commentEx");
  const known = new Set(entries.map((entry) => entryNameOf(entry)));
  const added = [...present].flatMap(([name, entry]) =>
    tied.has(name) && !known.has(name) ? entry : [],
  );
  if (!part || !root || root.contentStart === root.end) {
    return added.length > 0 ? createThreads(added) : part;
  }
  const written: string[] = [];
  let at = 0;
  for (const entry of entries) {
    const name = entryNameOf(entry) ?? "";
    const before = old.get(name) ?? "";
    const after = present.get(name) ?? "";
    const text = part.slice(entry.start, entry.end);
    const isGone = before && !after;
    written.push(part.slice(at, entry.start));
    if (!isGone) written.push(carryEditOver(entry.name, text, before, after));
    at = entry.end;
  }
  const end = part.slice(root.contentEnd);
  return [...written, part.slice(at, root.contentEnd), ...added, end].join("");
}

const createThreads = (entries: readonly string[]) => {
  const declarations = buildNamespaceDeclarations({ w15: NAMESPACES.w15 });
  return `${XML_DECLARATION}\n<w15:commentsEx ${declarations}>${entries.join("")}</w15:commentsEx>`;
};
