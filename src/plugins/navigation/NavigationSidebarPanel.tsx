import "./NavigationSidebarPanel.css";
import type { EditorView } from "prosemirror-view";
import { memo, useCallback, useEffect, useMemo, useState } from "react";
import type { PluginPanelProps } from "../../editor/widget/plugins/EditorPlugin";
import type { PagesContainer } from "../../layout/paint/renderPages";
import { Tabs } from "../../ui/Tabs";
import { ChapterListView } from "./ChapterListView";
import type { NavigationState } from "./navigationState";
import { OutlineView } from "./OutlineView";
import { PagePictures } from "./PagePictures";
import { showPage } from "./showPage";
import { takeCaretToPage } from "./takeCaretToPage";
import { useCurrentPage } from "./useCurrentPage";

const VIEWS = [
  { value: "pages", label: "Pages" },
  { value: "chapters", label: "Chapters" },
] as const;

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
  useEffect(() => pictures?.watch(), [pictures]);
  const { currentPage, totalPages } = useCurrentPage(container, editorView);
  const goTo = useCallback(
    (pageNumber: number) => {
      if (!container) return;
      if (editorView) takeCaretToPage(editorView, container, pageNumber);
      showPage(container, pageNumber);
    },
    [container, editorView],
  );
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
