/*
 * Connects the two rulers with the open document. What they show comes from its `painting` and
 * `selection` stores: the section and the page of the caret, and for the upper ruler the indents
 * and tabs of the paragraph. What is dragged on them goes to a `RulerChanges`, which needs
 * `beginDrag` at each press before the first change arrives. The upper ruler also follows the
 * sideways scrolling of the pages, and the one at the side is moved down to fit pages of different
 * heights.
 */
import "./PageRulers.css";
import { type CSSProperties, useEffect, useRef, useState, useSyncExternalStore } from "react";
import { sum } from "../../../model/sum";
import { keepFocus } from "../../../ui/keepFocus";
import { DEFAULT_PAGE_GAP } from "../../paged/pipeline/PagedView";
import {
  removeTabStop,
  setIndentFirstLine,
  setIndentLeft,
  setIndentRight,
} from "../../schema/commands";
import { HorizontalRuler } from "../../ui/rulers/HorizontalRuler";
import { VerticalRuler } from "../../ui/rulers/VerticalRuler";
import type { DocxEditorProps } from "../DocxEditorProps";
import { type OpenDocument, useOpenDocument } from "../OpenDocument";
import { getCaretSection } from "../page/getCaretSection";
import { getPageCount } from "../page/getPageCount";
import { RulerChanges } from "./RulerChanges";

interface PageRulerProps {
  zoom: number;
  unit: DocxEditorProps["rulerUnit"];
}

/** The row above the pages. */
export function TopRuler({ zoom, unit }: PageRulerProps) {
  const openDocument = useOpenDocument();
  // One object has to last through all renderings, since it remembers between two moves of the
  // mouse whether the drag has already changed the pages.
  const [changes] = useState(() => new RulerChanges(openDocument));
  const section = useCaretSection();
  const paragraph = useSyncExternalStore(
    openDocument.selection.subscribe,
    openDocument.selection.getSnapshot,
  );
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const scroller = openDocument.contentElement?.parentElement;
    // Without a scroller or a row there is nothing to follow and nothing to clean up.
    return scroller && row.current ? scrollWith(scroller, row.current) : undefined;
  }, [openDocument]);
  const room = { "--docx-page-gap": `${DEFAULT_PAGE_GAP * zoom}px` } as CSSProperties;
  // `beginDrag` listens in the capture phase, so it has run before a handle of the ruler gets the
  // press.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only leaves the keyboard in the text.
    <div
      className="docx-top-ruler"
      style={room}
      onMouseDownCapture={changes.beginDrag}
      onMouseDown={keepFocus}
    >
      <div ref={row}>
        <HorizontalRuler
          sectionProps={section}
          zoom={zoom}
          unit={unit}
          editable
          showFirstLineIndent
          indentLeft={paragraph.paragraphIndentLeft}
          indentRight={paragraph.paragraphIndentRight}
          firstLineIndent={paragraph.paragraphFirstLineIndent}
          hangingIndent={paragraph.paragraphHangingIndent}
          tabStops={paragraph.paragraphTabs}
          onLeftMarginChange={(twips) => changes.changeMargin("marginLeft", twips)}
          onRightMarginChange={(twips) => changes.changeMargin("marginRight", twips)}
          onIndentLeftChange={(twips) => changes.changeParagraphs(setIndentLeft(twips))}
          onIndentRightChange={(twips) => changes.changeParagraphs(setIndentRight(twips))}
          onFirstLineIndentChange={(twips) =>
            changes.changeParagraphs(setIndentFirstLine(Math.abs(twips), twips < 0))
          }
          onTabStopRemove={(position) => changes.changeParagraphs(removeTabStop(position))}
        />
      </div>
    </div>
  );
}

/** Keeps the ruler above the pages where these are wider than the window. Both are equally wide. */
function scrollWith(pages: Element, row: Element): () => void {
  const follow = () => {
    row.scrollLeft = pages.scrollLeft;
  };
  // One signal removes both listeners.
  const listeners = new AbortController();
  const { signal } = listeners;
  pages.addEventListener("scroll", follow, { signal, passive: true });
  row.addEventListener("transitionend", follow, { signal }); // it makes way for the comments
  return () => listeners.abort();
}

/** For the left overlay of the pages. */
export function SideRuler({ zoom, unit }: PageRulerProps) {
  const openDocument = useOpenDocument();
  const [changes] = useState(() => new RulerChanges(openDocument));
  const section = useCaretSection();
  const pageCount = useSyncExternalStore(openDocument.painting.subscribe, () =>
    getPageCount(openDocument),
  );
  // The snapshot is a bare number, so this subscription causes a new rendering only when the caret
  // gets to another page, not at each change of the selection.
  const currentPage = useSyncExternalStore(
    openDocument.selection.subscribe,
    () => openDocument.selection.getSnapshot().currentPage,
  );
  // The first page begins one gap below the upper edge.
  const top = DEFAULT_PAGE_GAP + findShift(openDocument, currentPage);
  return (
    <div
      className="docx-side-ruler"
      style={{ marginTop: top * zoom }}
      onMouseDownCapture={changes.beginDrag}
    >
      <VerticalRuler
        sectionProps={section}
        zoom={zoom}
        unit={unit}
        editable
        pageCount={Math.max(pageCount, 1)}
        pageGap={DEFAULT_PAGE_GAP}
        onTopMarginChange={(twips) => changes.changeMargin("marginTop", twips)}
        onBottomMarginChange={(twips) => changes.changeMargin("marginBottom", twips)}
      />
    </div>
  );
}

/** The page setup that the rulers show. */
function useCaretSection() {
  // The section can change with the caret and also with a new painting, as after a dragged margin,
  // hence two subscriptions to the same value. The result of the first is not needed.
  // `getCaretSection` has to give back the same object while nothing has changed, or React would
  // take each reading for a change and render without end.
  const openDocument = useOpenDocument();
  const getSection = () => getCaretSection(openDocument);
  useSyncExternalStore(openDocument.painting.subscribe, getSection);
  return useSyncExternalStore(openDocument.selection.subscribe, getSection);
}

/** How much lower a page stands than if those before it had its height. */
function findShift({ pagedEditor }: OpenDocument, pageNumber: number): number {
  // The page itself is among these and adds 0. With heights of 1000, 1000 and 800 and the caret on
  // page 3, the sum is 200 + 200 + 0 = 400. Without a layout it is 0.
  const pages = pagedEditor?.getLayout()?.pages.slice(0, pageNumber) ?? [];
  const { h = 0 } = pages.at(-1)?.size ?? {};
  return sum(pages.map(({ size }) => size.h - h));
}
