/*
 * Shows which page the reader is on and how many there are, and leads to another page if
 * navigation is allowed. The count and the element with the pages come from the painting, which
 * tells this component when they change; the current page is worked out from that element and the
 * body view.
 */
import { useSyncExternalStore } from "react";
import { PageNavigator } from "../../ui/pages/PageNavigator";
import { PageNumberIndicator } from "../../ui/pages/PageNumberIndicator";
import type { DocxEditorProps } from "../DocxEditorProps";
import { useOpenDocument } from "../OpenDocument";
import { getPageCount } from "./getPageCount";
import { goToPage } from "./goToPage";
import { useCurrentPage } from "./useCurrentPage";
import { useIsWriting } from "./useIsWriting";

type PageNumberProps = Pick<
  DocxEditorProps,
  "showPageNumbers" | "enablePageNavigation" | "pageNumberPosition" | "pageNumberVariant"
>;

/** Floats over the pages. It belongs beside the element that scrolls, or it would scroll away. */
export function PageNumber(props: PageNumberProps) {
  const { showPageNumbers = true, enablePageNavigation = true } = props;
  const openDocument = useOpenDocument();
  const { painting } = openDocument;
  const totalPages = useSyncExternalStore(painting.subscribe, () => getPageCount(openDocument));
  // Returns the element and not the whole snapshot, so a new painting in the same element causes
  // no new render.
  const pages = useSyncExternalStore(
    painting.subscribe,
    () => painting.getSnapshot()?.pagesContainer,
  );
  const view = openDocument.getBodyView();
  const currentPage = useCurrentPage(pages, view);
  const isWriting = useIsWriting(openDocument);
  // Comes after all hooks, which React needs to run in the same order each time.
  if (!showPageNumbers || totalPages === 0) return null;
  const shown = {
    currentPage,
    totalPages,
    position: props.pageNumberPosition,
    variant: props.pageNumberVariant,
    className: isWriting ? "docx-page-number--faded" : undefined,
  };
  const leadTo = (page: number) => {
    // Does nothing as long as there is no painted page or no view.
    if (pages && view) goToPage(view, pages, page);
  };
  return enablePageNavigation ? (
    <PageNavigator {...shown} onNavigate={leadTo} />
  ) : (
    <PageNumberIndicator {...shown} />
  );
}
