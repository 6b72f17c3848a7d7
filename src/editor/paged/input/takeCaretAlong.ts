import { TextSelection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { ensurePageRendered, type PagesContainer } from "../../../layout/paint/renderPages";

/**
 * Who has left the text with the keyboard writes on at the place that he asks for. A press on a
 * button leaves the keyboard in the text, and the caret where it was.
 */
export function takeCaretAlong(view: EditorView, pos: number): void {
  if (view.hasFocus()) return;
  const { tr, doc } = view.state;
  view.dispatch(tr.setSelection(TextSelection.near(doc.resolve(pos))));
}

export function takeCaretToPage(view: EditorView, pages: PagesContainer, pageNumber: number): void {
  ensurePageRendered(pages, pageNumber - 1);
  const page = pages.querySelector(`.layout-page[data-page-number="${pageNumber}"]`);
  const first = page?.querySelector(".layout-page-content span[data-pm-start]");
  if (first) takeCaretAlong(view, Number(first.getAttribute("data-pm-start")));
}
