import type { MarkType } from "prosemirror-model";
import type { EditorCommand } from "../base/extension";
import type { MarkAttrs } from "../base/markAttrs";
import { insertMarkedText } from "./insertMarkedText";

/** Inserts references to notes of one kind. A reference shows the id; the note itself is not made. */
export const makeInsertNote =
  (type: MarkType, noteType: MarkAttrs["footnoteRef"]["noteType"]) => (id: number | string) =>
    insertMarkedText(String(id), type.create({ id: String(id), noteType }));

/** The number stays as plain text. */
export const deleteNoteRef =
  (type: MarkType): EditorCommand =>
  ({ tr, selection }, dispatch) => {
    for (const { $from, $to } of selection.ranges) tr.removeMark($from.pos, $to.pos, type);
    dispatch?.(tr.scrollIntoView());
    return true;
  };
