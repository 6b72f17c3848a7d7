import type { EditorView } from "prosemirror-view";
import { useState } from "react";
import { findTextChange, moveRange } from "../overlays/text/textChange";
import type { Misspelling } from "../spelling/findMisspellings";

/** Where a clicked word stands now: the author may write on while its card is open. */
export function useClickedWord(view: EditorView | undefined, misspelling: Misspelling) {
  const doc = view?.state.doc;
  const [clicked, setClicked] = useState({ misspelling, doc });
  if (clicked.misspelling !== misspelling) setClicked({ misspelling, doc });
  const change = clicked.doc && doc ? findTextChange(clicked.doc, doc) : null;
  const range = change ? moveRange(misspelling, change) : misspelling;
  return { range, hasChanged: change !== null };
}
