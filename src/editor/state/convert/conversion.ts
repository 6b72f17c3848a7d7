import type { Node } from "prosemirror-model";
import type { Document } from "../../../model/document";
import { markAttrs } from "../../schema/base/markAttrs";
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
  /** Collects the comments for which a range was made. */
  rangedComments: Set<number>;
  /** Collects the comments whose range began or ended in a block that is gone. */
  cutComments: Set<number>;
}>;

export function startConversion(doc: Node, base?: Document): Conversion {
  const styles = base?.package.styles;
  // They walk through the whole document, and most edits need none of them.
  const moves = once(() => findMoves(doc, base));
  const comments = once(() => findComments(doc));
  const repeatedIds = once(() => findRepeatedIds(doc));
  return {
    resolver: styles && resolverOf(styles),
    lists: base && new EditorLists(base.package.numbering),
    isMove: (revisionId) => moves().has(revisionId),
    isCommentShown: (id) => comments().has(id),
    isRepeatedId: (paraId) => paraId !== null && repeatedIds().has(paraId),
    rangedComments: new Set(),
    cutComments: new Set(),
  };
}

/** An insertion and a deletion may have one id in the file without being a move. */
function findMoves(doc: Node, base: Document | undefined): ReadonlySet<number> {
  const inserted = new Set<number>();
  const deleted = new Set<number>();
  doc.descendants(({ marks }) => {
    for (const mark of marks) {
      const ids = { insertion: inserted, deletion: deleted }[mark.type.name];
      ids?.add(markAttrs<"insertion" | "deletion">(mark).revisionId);
    }
  });
  const both = [...inserted].filter((id) => deleted.has(id));
  if (both.length === 0 || !base) return new Set(both);
  const others = new Set<number>();
  for (const { content } of paragraphsIn(base.package.document.content)) {
    for (const item of content) {
      if (item.type === "insertion" || item.type === "deletion") others.add(item.info.id);
    }
  }
  return new Set(both.filter((id) => !others.has(id)));
}

function findComments(doc: Node): ReadonlySet<number> {
  const ids = new Set<number>();
  doc.descendants(({ marks }) => {
    for (const mark of marks) {
      if (mark.type.name === "comment") ids.add(markAttrs<"comment">(mark).commentId);
    }
  });
  return ids;
}

function findRepeatedIds(doc: Node): ReadonlySet<string> {
  const ids = new Set<string>();
  const repeated = new Set<string>();
  doc.descendants(({ attrs: { paraId }, isTextblock }) => {
    if (paraId) (ids.has(paraId) ? repeated : ids).add(paraId);
    return !isTextblock;
  });
  return repeated;
}
