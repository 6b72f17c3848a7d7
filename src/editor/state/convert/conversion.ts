import type { Node } from "prosemirror-model";
import type { Document } from "../../../model/document";
import { schema } from "../../schema/schema";
import { paragraphsIn } from "./commentRanges";
import { EditorLists } from "./editorLists";
import { once } from "./once";
import { resolverOf, type StyleResolver } from "./styleResolver";

/** What the blocks of an editing document need to know of the whole on their way to the model. */
export type Conversion = Readonly<{
  resolver: StyleResolver | undefined;
  lists: EditorLists | undefined;
  /** Whether a revision both inserts and deletes text. */
  isMove: (revisionId: number) => boolean;
  /** Whether some text carries the comment. */
  isCommentShown: (id: number) => boolean;
  /** Whether several paragraphs have the id, as a copy and its source do. */
  isRepeatedId: (paraId: string | null) => boolean;
  /** Collects the comments whose range was made anew or has lost an end. */
  changedComments: Set<number>;
  /** Whether all belongs to a copy, in which everything is new. */
  isCopy: boolean;
}>;

export function startConversion(doc: Node, base?: Document): Conversion {
  const styles = base?.package.styles;
  // It walks through the whole document, and most edits don't need it.
  const ids = once(() => findIds(doc));
  const moves = once(() => findMoves(ids(), base));
  return {
    resolver: styles && resolverOf(styles),
    lists: base && new EditorLists(base.package.numbering),
    isMove: (revisionId) => moves().has(revisionId),
    isCommentShown: (id) => ids().comments.has(id),
    isRepeatedId: (paraId) => paraId !== null && ids().repeated.has(paraId),
    changedComments: new Set(),
    isCopy: false,
  };
}

function findIds(doc: Node) {
  const ids = {
    insertions: new Set<number>(),
    deletions: new Set<number>(),
    comments: new Set<number>(),
    paragraphs: new Set<string>(),
    /** Of several paragraphs. */
    repeated: new Set<string>(),
  };
  const { insertion, deletion, comment } = schema.marks;
  doc.descendants(({ marks, attrs: { paraId } }) => {
    if (paraId) (ids.paragraphs.has(paraId) ? ids.repeated : ids.paragraphs).add(paraId);
    for (const mark of marks) {
      if (mark.type === insertion) ids.insertions.add(mark.attrs.revisionId);
      if (mark.type === deletion) ids.deletions.add(mark.attrs.revisionId);
      if (mark.type === comment) ids.comments.add(mark.attrs.commentId);
    }
  });
  return ids;
}

/** An insertion and a deletion may have one id in the file without being a move. */
function findMoves(
  { insertions, deletions }: ReturnType<typeof findIds>,
  base: Document | undefined,
): ReadonlySet<number> {
  const both = new Set([...insertions].filter((id) => deletions.has(id)));
  if (both.size === 0 || !base) return both;
  for (const { content } of paragraphsIn(base.package.document.content)) {
    for (const item of content) {
      if (item.type === "insertion" || item.type === "deletion") both.delete(item.info.id);
    }
  }
  return both;
}
