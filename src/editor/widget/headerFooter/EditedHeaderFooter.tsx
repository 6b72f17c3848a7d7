import type { Node } from "prosemirror-model";
import { useEffect, useSyncExternalStore } from "react";
import { readField } from "../../../layout/flow/flowRuns";
import { getFieldText } from "../../../layout/flow/renderContext";
import { printNumber } from "../../../layout/paginate/pageNumbers";
import { setPinnedPages } from "../../../layout/paint/renderPages";
import type { Document, HeaderFooter } from "../../../model/document";
import { InlineHeaderFooterEditor } from "../../state/headerFooter/InlineHeaderFooterEditor";
import { type OpenDocument, useOpenDocument } from "../OpenDocument";
import { EMPTY_HEADER_FOOTER, findHeaderFooter } from "./defaultHeaderFooter";
import type { EditedArea } from "./HeaderFooterEditing";

/** The editor over the header or footer that the author has opened, if any. */
export function EditedHeaderFooter({ document }: { document: Document }) {
  const { headerFooter } = useOpenDocument();
  const edited = useSyncExternalStore(headerFooter.subscribe, headerFooter.getSnapshot);
  if (!edited) return null;
  const record = findHeaderFooter(document, edited.area) ?? EMPTY_HEADER_FOOTER[edited.area];
  return <HeaderFooterOverlay edited={edited} record={record} document={document} />;
}

interface HeaderFooterOverlayProps {
  edited: EditedArea;
  record: HeaderFooter;
  document: Document;
}

function HeaderFooterOverlay({ edited, record, document }: HeaderFooterOverlayProps) {
  const openDocument = useOpenDocument();
  const { headerFooter, painting, selection, contentElement } = openDocument;
  const { area, pageNumber } = edited;
  // Painting a page anew can put another element in the place of the old one. When the page is gone, the
  // editor moves to the first one, with all that is written in it.
  const painted = useSyncExternalStore(painting.subscribe, () => {
    const pages = painting.getSnapshot()?.pagesContainer;
    const find = (page = "") => pages?.querySelector<HTMLElement>(`${page} .layout-page-${area}`);
    return find(`[data-page-number="${pageNumber}"]`) ?? find() ?? null;
  });

  useEffect(() => {
    const pages = painted?.closest<HTMLElement>(".paged-editor__pages");
    if (!pages) return;
    // Else the page would be emptied when the author scrolls far away, and take the editor with it.
    setPinnedPages(pages, [pageNumber - 1], "header");
    return () => setPinnedPages(pages, [], "header");
  }, [painted, pageNumber]);

  if (!painted || !contentElement) return null;
  return (
    <InlineHeaderFooterEditor
      ref={headerFooter.attachEditor}
      headerFooter={record}
      position={area}
      styles={document.package.styles}
      document={document}
      targetElement={painted}
      parentElement={contentElement}
      onSave={headerFooter.save}
      onEdit={headerFooter.reportEdit}
      onClose={headerFooter.close}
      onSelectionChange={selection.report}
      getFieldText={(field) => getFieldTextOn(pageNumber, field, openDocument)}
      onRemove={headerFooter.remove}
    />
  );
}

/** What the field shows on that page; nothing until all pages are there. */
function getFieldTextOn(page: number, field: Node, { pagedEditor }: OpenDocument): string {
  const layout = pagedEditor?.getLayout();
  if (!layout) return "";
  const pageNumber = printNumber(layout.numberedPages ?? [], page);
  return getFieldText(readField(field), { pageNumber, totalPages: layout.pages.length });
}
