import type { Node } from "prosemirror-model";
import { NO_STYLES } from "../../../model/definitions";
import type { Document } from "../../../model/document";
import type { TextFormatting } from "../../../model/formatting";
import { flattenContent } from "../../../model/inlines";
import { kindOf } from "../../../model/paragraph";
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
  /** What the style of the table around it gives to text. */
  textFormatOfCell?: () => TextFormatting | undefined;
}>;

export function startConversion(doc: Node, base?: Document): Conversion {
  const styles = base && (base.package.styles ?? NO_STYLES);
  // It walks through the whole document, and most edits don't need it.
  const ids = once(() => findIds(doc));
  // An insertion and a deletion may have one id in the file without being a move.
  const changesAsRead = once(() => new Set(findChanges(base)));
  return {
    resolver: styles && resolverOf(styles),
    lists: base && new EditorLists(base.package.numbering),
    isMove: (id) =>
      ids().has(`insertion ${id}`) && ids().has(`deletion ${id}`) && !changesAsRead().has(id),
    isCommentShown: (id) => ids().has(`comment ${id}`),
    isRepeatedId: (paraId) => ids().has(`repeated ${paraId}`),
    changedComments: new Set(),
    isCopy: false,
  };
}

/** What bears an id in the document, such as "comment 3". */
function findIds(doc: Node): ReadonlySet<string> {
  const ids = new Set<string>();
  doc.descendants(({ marks, attrs: { paraId } }) => {
    for (const { type, attrs } of marks) {
      ids.add(`${type.name} ${attrs.revisionId ?? attrs.commentId}`);
    }
    if (paraId) ids.add(`${ids.has(`paragraph ${paraId}`) ? "repeated" : "paragraph"} ${paraId}`);
  });
  return ids;
}

const findChanges = (base: Document | undefined): number[] =>
  paragraphsIn(base?.package.document.content ?? [])
    .flatMap(({ content }) => flattenContent(content))
    .flatMap(({ changes = [] }) => changes)
    .flatMap(({ type, info }) => (type === kindOf({ type, info }) ? info.id : []));
