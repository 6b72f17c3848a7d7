import "./markText.css";
import { findText, readPositions } from "../../paged/geometry/paintedRuns";
import type { OpenDocument } from "../OpenDocument";
import type { TextRange } from "./findOnPages";

const NAME = "docx-find-match";

/**
 * Marks painted text, also on pages that are painted later. `locate` says where it stands at the
 * moment. Gives back the function that ends it.
 */
export function markText(
  { painting }: OpenDocument,
  locate: () => readonly TextRange[],
): () => void {
  const draw = () => {
    const context = painting.getSnapshot();
    const marked = locate().flatMap(({ from, to }) =>
      (context?.findElementsForRange(from, to) ?? []).map((run) => selectInRun(run, from, to)),
    );
    CSS.highlights.set(NAME, new Highlight(...marked));
  };
  draw();
  const stopFollowing = painting.subscribe(draw);
  const pages = painting.getSnapshot()?.pagesContainer;
  // Pages far from the view are painted as the author scrolls to them.
  const observer = new MutationObserver((changes) => {
    if (changes.some(({ target }) => target.parentNode === pages)) draw();
  });
  if (pages) observer.observe(pages, { childList: true, subtree: true });
  return () => {
    stopFollowing();
    observer.disconnect();
    CSS.highlights.delete(NAME);
  };
}

function selectInRun(run: Element, from: number, to: number): Range {
  const range = document.createRange();
  const text = findText(run);
  if (!text) {
    range.selectNodeContents(run);
    return range;
  }
  const { start } = readPositions(run);
  range.setStart(text, Math.max(0, from - start));
  range.setEnd(text, Math.min(text.length, to - start));
  return range;
}
