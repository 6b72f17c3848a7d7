import type { Document } from "../../../model/document";
import type { OpenDocument } from "../OpenDocument";
import { keepWordsInView } from "../page/keepWordsInView";
import { hasSamePages } from "./hasSamePages";
import { hasSameWords } from "./hasSameWords";

/**
 * Undoes or redoes what the author did last. The text has a history of its own, in the editing view,
 * whose steps can be larger or smaller than those between the versions of the document. The versions
 * alone know of the page setup, the headers and the footers.
 */
export function stepThroughHistory(open: OpenDocument, direction: "undo" | "redo"): void {
  const { history, pagedEditor, props } = open;
  if (props.readOnly) return;
  history.push(open.getNewestDocument()); // with what was typed a moment ago
  const before = open.getDocument();
  const versions = direction === "undo" ? history.getUndoStack() : history.getRedoStack();
  const stepTo = (index: number) => {
    for (let steps = versions.length - index; steps > 0; steps--) history[direction]();
  };

  const changed = versions.findLastIndex(({ state }) => !looksSame(state, before));
  const next = versions[changed];
  if (next && hasSameWords(next.state, before)) {
    keepWordsInView(open);
    stepTo(changed);
    history.amend(open.getNewestDocument()); // with the comments of now
    props.onChange?.(open.getDocument());
  } else if (pagedEditor?.[direction]()) {
    const text = open.getNewestDocument();
    const reached = versions.findLastIndex(({ state }) => hasSameWords(state, text));
    if (reached >= 0) stepTo(reached);
    history.amend(open.getNewestDocument());
  }
}

const looksSame = (a: Document, b: Document) => hasSameWords(a, b) && hasSamePages(a, b);
