import type { Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { currentMarks } from "../marks/currentMarks";
import { mapMarks } from "../marks/mapMarks";

/** Gives text that comes without a font that of the place, as the saved file would. */
export function withFontOfPlace(slice: Slice, { state }: EditorView): Slice {
  const font = currentMarks(state).filter(({ type }) => /^font/.test(type.name));
  return mapMarks(slice, ({ isText, marks }) => {
    const missing = font.filter(({ type }) => isText && !type.isInSet(marks));
    return missing.reduce((all, mark) => mark.addToSet(all), marks);
  });
}
