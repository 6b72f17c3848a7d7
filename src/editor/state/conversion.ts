import type { Node } from "prosemirror-model";
import type { Document } from "../../model/document";
import { markAttrs } from "../schema/markAttrs";
import { EditorLists } from "./editorLists";
import { resolverOf, type StyleResolver } from "./styleResolver";
import { buildDocumentTrackedChangeCounts, type TrackedChangeCounts } from "./trackedChangeCounts";

/** What the blocks of an editing document need to know of the whole on their way to the model. */
export type Conversion = TrackedChangeCounts &
  Readonly<{
    resolver?: StyleResolver | undefined;
    /** Whether some text carries the comment. */
    isCommentShown?: (id: number) => boolean;
    /** Collects the comments for which a range was made. */
    rangedComments?: Set<number>;
    lists?: EditorLists | undefined;
  }>;

export function startConversion(doc: Node, base?: Document): Conversion {
  const styles = base?.package.styles;
  // Both walk through the whole document, and most edits need neither.
  const counts = once(() => buildDocumentTrackedChangeCounts(doc));
  const comments = once(() => commentsOn(doc));
  return {
    get insertionById() {
      return counts().insertionById;
    },
    get deletionById() {
      return counts().deletionById;
    },
    resolver: styles && resolverOf(styles),
    isCommentShown: (id) => comments().has(id),
    rangedComments: new Set(),
    lists: base && new EditorLists(base),
  };
}

function once<Result>(compute: () => Result): () => Result {
  let result: { value: Result } | undefined;
  return () => {
    result ??= { value: compute() };
    return result.value;
  };
}

function commentsOn(doc: Node): ReadonlySet<number> {
  const ids = new Set<number>();
  doc.descendants(({ marks }) => {
    for (const mark of marks) {
      if (mark.type.name === "comment") ids.add(markAttrs<"comment">(mark).commentId);
    }
  });
  return ids;
}
