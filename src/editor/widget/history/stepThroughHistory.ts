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
export function stepThroughHistory(openDocument: OpenDocument, direction: "undo" | "redo"): void {
  const { history, pagedEditor, props } = openDocument;
  if (props.readOnly) return;
  history.push(openDocument.getNewestDocument()); // with what was typed a moment ago
  const before = openDocument.getDocument();
  const versions = direction === "undo" ? history.getUndoStack() : history.getRedoStack();
  const stepTo = (index: number) => {
    for (let steps = versions.length - index; steps > 0; steps--) history[direction]();
  };

  const changed = versions.findLastIndex(({ state }) => !looksSame(state, before));
  const next = versions[changed];
  if (next && hasSameWords(next.state, before)) {
    keepWordsInView(openDocument);
    stepTo(changed);
    history.amend(openDocument.getNewestDocument()); // with the comments of now
    props.onChange?.(openDocument.getDocument());
  } else if (pagedEditor?.[direction]()) {
    const text = openDocument.getNewestDocument();
    const reached = versions.findLastIndex(({ state }) => hasSameWords(state, text));
    if (reached >= 0) stepTo(reached);
    history.amend(openDocument.getNewestDocument());
  }
}

const looksSame = (a: Document, b: Document) => hasSameWords(a, b) && hasSamePages(a, b);
