import type { Node } from "prosemirror-model";
import type { Document } from "../../model/document";
import { markAttrs } from "../schema/markAttrs";
import { EditorLists } from "./editorLists";
import { resolverOf, type StyleResolver } from "./styleResolver";

/** How many nodes carry each revision. A revision that both inserts and deletes is a move. */
export type TrackedChangeCounts = Readonly<{
  insertionById: ReadonlyMap<number, number>;
  deletionById: ReadonlyMap<number, number>;
}>;

/** What the blocks of an editing document need to know of the whole on their way to the model. */
export type Conversion = TrackedChangeCounts &
  Readonly<{
    resolver?: StyleResolver | undefined;
    /** Whether some text carries the comment. */
    isCommentShown?: (id: number) => boolean;
    /** Collects the comments for which a range was made. */
    rangedComments?: Set<number>;
    lists?: EditorLists | undefined;
    /** Whether several paragraphs have the id, as a copy and its source do. */
    isRepeatedId?: ((paraId: string | null) => boolean) | undefined;
  }>;

export function startConversion(doc: Node, base?: Document): Conversion {
  const styles = base?.package.styles;
  // They walk through the whole document, and most edits need none of them.
  const counts = once(() => buildDocumentTrackedChangeCounts(doc));
  const comments = once(() => commentsOn(doc));
  const repeatedIds = once(() => findRepeatedIds(doc));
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
    isRepeatedId: (paraId) => paraId !== null && repeatedIds().has(paraId),
  };
}

function once<Result>(compute: () => Result): () => Result {
  let result: { value: Result } | undefined;
  return () => {
    result ??= { value: compute() };
    return result.value;
  };
}

export function buildDocumentTrackedChangeCounts(node: Node): TrackedChangeCounts {
  const insertionById = new Map<number, number>();
  const deletionById = new Map<number, number>();
  const countsByMark = new Map([
    ["insertion", insertionById],
    ["deletion", deletionById],
  ]);
  node.descendants(({ marks }) => {
    for (const mark of marks) {
      const counts = countsByMark.get(mark.type.name);
      if (!counts) continue;
      const id = Number(markAttrs<"insertion" | "deletion">(mark).revisionId);
      if (Number.isFinite(id)) counts.set(id, (counts.get(id) ?? 0) + 1);
    }
  });
  return { insertionById, deletionById };
}

export const NO_CHANGES: TrackedChangeCounts = {
  insertionById: new Map(),
  deletionById: new Map(),
};

export const isMove = ({ insertionById, deletionById }: TrackedChangeCounts, id: number) =>
  insertionById.has(id) && deletionById.has(id);

function commentsOn(doc: Node): ReadonlySet<number> {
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
