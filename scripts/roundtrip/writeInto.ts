/*
 * Puts a document through a number of edits at places drawn by `chance`, as a trial for saving and
 * reopening it. Each round finds a place in some text, lets one function from `edits` change the
 * transaction there, and applies it to the editor state, from which the next round starts. The
 * helpers below choose places and ranges that such an edit can work on.
 */
import { type Fragment, type Node, Slice } from "prosemirror-model";
import { EditorState, TextSelection, type Transaction } from "prosemirror-state";
import { mendJoin } from "../../src/editor/schema/base/mendJoin";
import { besideNote } from "../../src/editor/schema/marks/noteNumbers";
import { splitParagraph } from "../../src/editor/schema/paragraphs/splitParagraph";
import { singletonManager } from "../../src/editor/schema/schema";
import type { Chance } from "../writing/Chance";

/** The document after some edits at random places. */
export function writeInto(doc: Node, editCount: number, chance: Chance): Node {
  // With the schema's plugins in the state, `apply` also takes in whatever transactions they
  // append to an edit.
  let state = EditorState.create({ doc, plugins: [...singletonManager.getPlugins()] });
  for (let count = 0; count < editCount; count++) {
    const { tr } = state;
    const pos = findText(tr.doc, chance);
    if (pos !== null) chance.pick(edits)(tr, pos, chance);
    state = state.apply(tr);
  }
  return state.doc;
}

/**
 * An edit changes the given transaction in place; what it returns is ignored. It may also leave
 * the transaction as it is.
 */
type Edit = (tr: Transaction, pos: number, chance: Chance) => unknown;

const edits: readonly Edit[] = [
  function type(tr, pos, chance) {
    tr.insertText(chance.words(3), pos);
  },

  function split(tr, pos) {
    splitParagraph(tr, pos);
  },

  function join(tr, pos) {
    // The boundary behind the outermost block around `pos`. At the document's end `nodeAfter` is
    // null, so nothing is joined.
    const end = tr.doc.resolve(pos).after(1);
    const { nodeBefore, nodeAfter } = tr.doc.resolve(end);
    if ([nodeBefore, nodeAfter].every((node) => node?.type.name === "paragraph")) {
      mendJoin(tr.join(end));
    }
  },

  function erase(tr, pos, chance) {
    select(tr, pos, chance.count(300)).deleteSelection();
  },

  function changeLook(tr, pos, chance) {
    const { schema } = tr.doc.type;
    const end = Math.min(pos + chance.count(40), tr.doc.content.size);
    const mark = chance.pick([
      schema.mark("bold"),
      schema.mark("fontSize", { size: 30 }),
      schema.mark("hyperlink", { href: "https://example.com/" }),
      schema.mark("deletion", { revisionId: 9001, author: "Ann" }),
    ]);
    // One marked stretch in the range is enough to take this kind of mark off the whole range.
    if (tr.doc.rangeHasMark(pos, end, mark.type)) tr.removeMark(pos, end, mark.type);
    else tr.addMark(pos, end, mark);
  },

  function center(tr, pos) {
    const $pos = tr.doc.resolve(pos);
    if ($pos.parent.type.name === "paragraph") {
      tr.setNodeAttribute($pos.before(), "alignment", "center");
    }
  },

  /** A paragraph, a whole table or one of its rows. */
  function moveUp(tr, pos) {
    const $pos = tr.doc.resolve(pos);
    // A row moves by itself only in a table without row spans; otherwise the whole table moves.
    const isRow = $pos.node(2)?.type.name === "tableRow" && !hasSpans($pos.node(1));
    const depth = isRow ? 2 : 1;
    const [parent, index] = [$pos.node(depth - 1), $pos.index(depth - 1)];
    if (index === 0) return;
    const start = $pos.before(depth);
    // With `start` at 10 and a node of size 4 before it, the target is 6. It lies before what is
    // deleted, so the deletion doesn't shift it.
    const target = start - parent.child(index - 1).nodeSize;
    const node = $pos.node(depth);
    tr.delete(start, start + node.nodeSize).insert(target, node);
  },

  function copy(tr, pos, chance) {
    const selected = select(tr, pos, chance.count(200)).selection.content();
    // The clipboard does not know where the words stand in the file.
    const copied = Slice.fromJSON(tr.doc.type.schema, structuredClone(selected.toJSON()));
    const target = findText(tr.doc, chance) ?? pos;
    if (isPlain(copied.content)) select(tr, target, 0).selection.replace(tr, copied);
  },
];

function select(tr: Transaction, pos: number, length: number): Transaction {
  const $end = tr.doc.resolve(Math.min(pos + length, tr.doc.content.size));
  const end = tr.doc.resolve(besideNote($end, "forward"));
  // `between` looks for text nearby when an end of the range is not in any.
  return tr.setSelection(TextSelection.between(tr.doc.resolve(pos), end));
}

/** The editor pastes tables by rules of its own, and content controls keep only the text of a field. */
const isPlain = (content: Fragment) =>
  !has(content, ({ type }) => ["table", "field"].includes(type.name));

/** Cells that reach into the next row tie it to theirs. */
const hasSpans = ({ content }: Node) => has(content, ({ attrs }) => attrs.rowspan > 1);

function has(content: Fragment, isWanted: (node: Node) => boolean): boolean {
  let isFound = false;
  content.descendants((node) => {
    // The walk can't be ended early, but once a node is found `isWanted` is no longer called.
    isFound ||= isWanted(node);
  });
  return isFound;
}

/** A place inside a piece of text, never between the halves of a character; null if there is none. */
function findText(doc: Node, chance: Chance): number | null {
  const wanted = Math.floor(chance.share() * doc.content.size);
  let found: number | null = null;
  doc.descendants((node, pos) => {
    const isNoteNumber = node.marks.some(({ type }) => type.name === "footnoteRef");
    // Takes the last text that starts at or before `wanted`, or the first one of all if none does.
    // With texts starting at 1, 20 and 40 and 30 wanted, it is the one at 20.
    if (!node.text || isNoteNumber || (found !== null && pos > wanted)) return;
    const place = Math.floor(node.text.length / 2);
    // For a lone emoji of two units the middle, 1, falls on its second half, so the place moves to
    // 2.
    found = pos + (/[\uDC00-\uDFFF]/.test(node.text.charAt(place)) ? place + 1 : place);
  });
  return found;
}
