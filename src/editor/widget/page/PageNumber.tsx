import { useSyncExternalStore } from "react";
import { PageNavigator } from "../../ui/pages/PageNavigator";
import { PageNumberIndicator } from "../../ui/pages/PageNumberIndicator";
import type { DocxEditorProps } from "../DocxEditorProps";
import { useOpenDocument } from "../OpenDocument";
import { getPageCount } from "./getPageCount";
import { goToPage } from "./goToPage";

type PageNumberProps = Pick<
  DocxEditorProps,
  "showPageNumbers" | "enablePageNavigation" | "pageNumberPosition" | "pageNumberVariant"
>;

/** Floats over the pages. It belongs beside the element that scrolls, or it would scroll away. */
export function PageNumber(props: PageNumberProps) {
  const { showPageNumbers = true, enablePageNavigation = true } = props;
  const open = useOpenDocument();
  const currentPage = useSyncExternalStore(
    open.selection.subscribe,
    () => open.selection.getSnapshot().currentPage,
  );
  const totalPages = useSyncExternalStore(open.painting.subscribe, () => getPageCount(open));
  if (!showPageNumbers || totalPages === 0) return null;
  const shown = {
    currentPage,
    totalPages,
    position: props.pageNumberPosition,
    variant: props.pageNumberVariant,
  };
  return enablePageNavigation ? (
    <PageNavigator {...shown} onNavigate={(page) => goToPage(open, page)} />
  ) : (
    <PageNumberIndicator {...shown} />
  );
}
