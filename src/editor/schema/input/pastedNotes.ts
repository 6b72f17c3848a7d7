import type { Mark, Node, Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { mapNodes } from "../base/mapNodes";
import { markAttrs } from "../base/markAttrs";
import { noteMarkOf } from "../marks/noteNumbers";

/** Above all ids that files use: those of notes without a reference are not known here. */
const FIRST_COPY_ID = 10_000;
const COPY_ID_COUNT = 90_000;

/** Lets a reference to a note to which other text refers already have a copy of that note. */
export function withOwnNotes(slice: Slice, { state }: EditorView): Slice {
  const { doc, selection } = state;
  const taken = new Set<string>();
  const collect = (node: Node) => {
    const note = noteMarkOf(node);
    if (note) taken.add(keyOf(note));
  };
  doc.nodesBetween(0, selection.from, collect);
  doc.nodesBetween(selection.to, doc.content.size, collect);
  if (taken.size === 0) return slice;

  const copies = new Map<string, Mark>();
  const copy = (note: Mark): Mark => {
    const { id, copyOf, noteType } = markAttrs<"footnoteRef">(note);
    const newId = FIRST_COPY_ID + Math.floor(Math.random() * COPY_ID_COUNT);
    return note.type.create({ id: String(newId), noteType, copyOf: copyOf ?? id });
  };
  return mapNodes(slice, (node) => {
    const note = noteMarkOf(node);
    if (!note || !taken.has(keyOf(note))) return node;
    const own = copies.get(keyOf(note)) ?? copy(note);
    copies.set(keyOf(note), own);
    return state.schema.text(own.attrs.id, own.addToSet(note.removeFromSet(node.marks)));
  });
}

function keyOf(note: Mark): string {
  const { noteType, id } = markAttrs<"footnoteRef">(note);
  return `${noteType} ${id}`;
}
