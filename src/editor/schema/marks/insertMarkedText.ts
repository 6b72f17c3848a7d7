import type { Mark } from "prosemirror-model";
import type { EditorCommand } from "../base/extension";
import { currentMarks } from "./currentMarks";

/**
 * Puts text into the place of the selection with this one mark. What the author types behind it
 * looks as it would have without.
 */
export const insertMarkedText =
  (text: string, mark: Mark): EditorCommand =>
  (state, dispatch) => {
    dispatch?.(
      state.tr
        .replaceSelectionWith(state.schema.text(text, [mark]), false)
        .setStoredMarks(currentMarks(state))
        .scrollIntoView(),
    );
    return true;
  };
