import { TextSelection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { readPositions } from "../../editor/paged/geometry/paintedRuns";
import { ensurePageRendered, type PagesContainer } from "../../layout/paint/renderPages";

/**
 * Who has left the text with the keyboard writes on at the page that she asks for. A press on a
 * button leaves the keyboard in the text, and the caret where it was.
 */
export function takeCaretToPage(view: EditorView, pages: PagesContainer, pageNumber: number): void {
  if (view.hasFocus()) return;
  ensurePageRendered(pages, pageNumber - 1);
  const page = pages.querySelector(`.layout-page[data-page-number="${pageNumber}"]`);
  const first = page?.querySelector(".layout-page-content span[data-pm-start]");
  if (!first) return;
  const { tr, doc } = view.state;
  const start = doc.resolve(readPositions(first).start);
  view.dispatch(tr.setSelection(TextSelection.near(start)));
}
