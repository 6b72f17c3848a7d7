import "./NavigationSidebarPanel.css";
import { useCallback, useEffect, useMemo, useState } from "react";
import type { PluginPanelProps } from "../../editor/widget/plugins/EditorPlugin";
import { keepFocus } from "../../ui/keepFocus";
import { Tabs } from "../../ui/Tabs";
import { ChapterListView } from "./ChapterListView";
import type { NavigationState } from "./navigationState";
import { OutlineView } from "./OutlineView";
import { PagePictures } from "./PagePictures";
import { showPage } from "./showPage";
import { useCurrentPage } from "./useCurrentPage";

const VIEWS = [
  { value: "pages", label: "Pages" },
  { value: "chapters", label: "Chapters" },
] as const;

const NO_HEADINGS: NavigationState["headings"] = [];

export function NavigationSidebarPanel({
  pluginState,
  renderedDomContext,
  editorView,
}: PluginPanelProps<NavigationState | undefined>) {
  const [view, setView] = useState<"pages" | "chapters">("pages");
  const headings = pluginState?.headings ?? NO_HEADINGS;
  const container = renderedDomContext?.pagesContainer;
  const pictures = useMemo(() => container && new PagePictures(container), [container]);
  useEffect(() => pictures?.watch(), [pictures]);
  const { currentPage, totalPages } = useCurrentPage(container, editorView);
  const goTo = useCallback(
    (pageNumber: number) => container && showPage(container, pageNumber),
    [container],
  );
  const shown = pictures && { pictures, currentPage, totalPages, onNavigate: goTo };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the text keeps the keyboard.
    <div className="navigation-sidebar" onMouseDown={keepFocus}>
      <Tabs label="Navigation" tabs={VIEWS} value={view} onChange={setView}>
        {shown && view === "pages" && <OutlineView {...shown} />}
        {shown && view === "chapters" && <ChapterListView {...shown} headings={headings} />}
      </Tabs>
    </div>
  );
}
