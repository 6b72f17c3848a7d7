/*
 * Shows the book's pages or its chapters in two tabs and leads to the one that is clicked. The
 * panel picks three values out of the plug-in's props for a memoised component, which makes one
 * PagePictures for the pages container and shares it between both views. Current page and page
 * count are followed here and passed down. Until there is a container, the tabs stay empty.
 */
import "./NavigationSidebarPanel.css";
import type { EditorView } from "prosemirror-view";
import { memo, useCallback, useEffect, useMemo, useState } from "react";
import { goToPage } from "../../editor/widget/page/goToPage";
import { useCurrentPage } from "../../editor/widget/page/useCurrentPage";
import type { PluginPanelProps } from "../../editor/widget/plugins/EditorPlugin";
import type { PagesContainer } from "../../layout/paint/renderPages";
import { Tabs } from "../../ui/Tabs";
import { ChapterListView } from "./ChapterListView";
import type { NavigationState } from "./navigationState";
import { OutlineView } from "./OutlineView";
import { PagePictures } from "./PagePictures";

const VIEWS = [
  { value: "pages", label: "Pages" },
  { value: "chapters", label: "Chapters" },
] as const;

/**
 * One shared array: a new one at each rendering would count as a changed prop and defeat the memo.
 */
const NO_HEADINGS: NavigationState["headings"] = [];

export const NavigationSidebarPanel = (props: PluginPanelProps<NavigationState | undefined>) => (
  <Navigation
    headings={props.pluginState?.headings ?? NO_HEADINGS}
    container={props.renderedDomContext?.pagesContainer}
    editorView={props.editorView}
  />
);

interface NavigationProps {
  headings: NavigationState["headings"];
  container: PagesContainer | undefined;
  editorView: EditorView | undefined;
}

/** Stays as it is while only letters are written. */
const Navigation = memo(function Navigation({ headings, container, editorView }: NavigationProps) {
  const [view, setView] = useState<"pages" | "chapters">("pages");
  const pictures = useMemo(() => container && new PagePictures(container), [container]);
  // The cleanup that watch gives back stops the observer and lets go of the pinned pages, also
  // when another container takes over.
  useEffect(() => pictures?.watch(), [pictures]);
  const currentPage = useCurrentPage(container, editorView);
  const totalPages = usePageCount(container);
  // Stays the same function while container and view do, or both memoised lists would be drawn
  // anew each time.
  const goTo = useCallback(
    (pageNumber: number, pos?: number) => {
      if (container && editorView) goToPage(editorView, container, pageNumber, pos);
    },
    [container, editorView],
  );
  // The object is new at each rendering, but it is spread into props, so the memo compares the
  // single values.
  const shown = pictures && { pictures, currentPage, totalPages, onNavigate: goTo };
  return (
    <div className="navigation-sidebar">
      <Tabs label="Navigation" tabs={VIEWS} value={view} onChange={setView}>
        {shown && view === "pages" && <OutlineView {...shown} />}
        {shown && view === "chapters" && <ChapterListView {...shown} headings={headings} />}
      </Tabs>
    </div>
  );
});

function usePageCount(container: PagesContainer | undefined): number {
  const [pageCount, setPageCount] = useState(0);
  useEffect(() => {
    if (!container) return;
    const count = () => setPageCount(container.childElementCount);
    // The observer reports later changes only, so the pages already there are counted first.
    count();
    const observer = new MutationObserver(count);
    // Without the subtree, only pages that come or go are noticed, not the letters written within
    // them.
    observer.observe(container, { childList: true });
    return () => observer.disconnect();
  }, [container]);
  return pageCount;
}
