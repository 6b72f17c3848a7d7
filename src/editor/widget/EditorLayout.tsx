/*
 * Puts the tools above the scrolled pages and wires the paged editor to the shared OpenDocument.
 * The document comes down as a prop, while changes, selection and paintings go back up through
 * callbacks of OpenDocument. Both refs, to the content element and to the paged editor, are stored
 * there too, so that other parts can reach them. It needs the context of an open document around
 * it, since useOpenDocument throws without one.
 */
import { type MouseEvent, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from "react";
import type { Document } from "../../model/document";
import { cn } from "../../ui/cn";
import { keepKeyboardIn } from "../../ui/returnKeyboard";
import { PagedEditor } from "../paged/PagedEditor";
import { useReviewColumn } from "./comments/useReviewColumn";
import type { DocxEditorProps } from "./DocxEditorProps";
import { EditorTools } from "./EditorTools";
import { findHeaderFooter } from "./headerFooter/defaultHeaderFooter";
import { EditedHeaderFooter } from "./headerFooter/EditedHeaderFooter";
import { useOpenDocument } from "./OpenDocument";
import { PageNumber } from "./page/PageNumber";
import { SideRuler } from "./rulers/PageRulers";
import { useEditingExtensions } from "./useEditingExtensions";

interface EditorLayoutProps {
  document: Document;
  zoom: number;
  onZoomChange: (zoom: number) => void;
  /** Those of the widget. */
  props: DocxEditorProps;
}

/** Where everything stands on the screen: the bars above the pages, what lies on them, the dialogs. */
export function EditorLayout({ document, zoom, onZoomChange, props }: EditorLayoutProps) {
  const openDocument = useOpenDocument();
  const { headerFooter, selection } = openDocument;
  // OpenDocument stays the same object, so React would not notice that a header or footer was
  // opened. This subscription draws the layout again when the snapshot changes; a null snapshot
  // becomes a null hfEditMode.
  const edited = useSyncExternalStore(headerFooter.subscribe, headerFooter.getSnapshot);
  const { extensionManager, externalPlugins } = useEditingExtensions(props);
  // Spread last into PagedEditor, so a key in here wins over a prop of the same name set before
  // it.
  const reviewColumn = useReviewColumn(document, zoom, props);
  const scroller = useRef<HTMLDivElement>(null);
  const { readOnly = false, showRuler = false, rulerUnit } = props;
  const { document: body, styles, theme } = document.package;
  const section = body.finalSectionProperties;
  // Memoized so that PagedEditor gets the same element until one of the four values changes. It is
  // false, and draws nothing, without showRuler or when read-only: showRuler true with readOnly
  // true still gives no ruler.
  const sideRuler = useMemo(
    () => showRuler && !readOnly && <SideRuler zoom={zoom} unit={rulerUnit} />,
    [showRuler, readOnly, zoom, rulerUnit],
  );

  // When something can't be drawn, the editor goes, and another one begins with what is noted here.
  useLayoutEffect(
    () => () => openDocument.history.push(openDocument.getNewestDocument()),
    [openDocument],
  );

  // What keepKeyboardIn returns is handed to React as the clean-up of this effect, so the
  // braceless arrow matters: with a body that returns nothing, it would not be called when the
  // layout goes.
  useLayoutEffect(
    () =>
      keepKeyboardIn({
        focus: openDocument.focusActiveEditor,
        // Asked anew each time, because the active view changes between the body and an open
        // header or footer. Before there is a view the answer is false.
        hasFocus: () => openDocument.getActiveEditorView()?.hasFocus() ?? false,
      }),
    [openDocument],
  );

  /** Beside the pages there is nothing to click, and the author goes on writing. */
  const keepCaret = (event: MouseEvent) => {
    // A press on a page or on anything else inside bubbles up to here as well; only one on the
    // bare element itself is handled.
    if (event.target !== event.currentTarget) return;
    // Without this the browser would take the focus away from the text on a press beside it.
    event.preventDefault();
    openDocument.pagedEditor?.focus();
  };

  return (
    <>
      <EditorTools document={document} zoom={zoom} onZoomChange={onZoomChange} props={props} />
      <div
        className={cn(
          "docx-editor__desk",
          reviewColumn.commentsSidebarOpen && "docx-editor__desk--beside-comments",
        )}
      >
        <div ref={scroller} className="docx-editor__scroller">
          {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the caret. */}
          <div
            ref={openDocument.attachContent}
            className="docx-editor__content"
            onMouseDown={keepCaret}
          >
            <PagedEditor
              ref={openDocument.attachPagedEditor}
              document={document}
              styles={styles}
              theme={theme ?? props.theme}
              sectionProperties={section}
              headerContent={findHeaderFooter(document, "header")}
              footerContent={findHeaderFooter(document, "footer")}
              onHeaderFooterDoubleClick={headerFooter.edit}
              hfEditMode={edited?.area ?? null}
              onBodyClick={headerFooter.handleBodyClick}
              zoom={zoom}
              readOnly={readOnly}
              extensionManager={extensionManager}
              externalPlugins={externalPlugins}
              onDocumentChange={openDocument.handleDocumentChange}
              onSelectionChange={selection.report}
              onReady={openDocument.reportView}
              onRenderedDomContextReady={openDocument.reportPainting}
              editorScrollContainerRef={scroller}
              pluginOverlays={props.pluginOverlays}
              leftOverlay={sideRuler}
              cursorEffectsConfig={props.cursorEffectsConfig}
              caretShape={props.caretShape}
              onCopy={props.onCopy}
              onCut={props.onCut}
              {...reviewColumn}
            />
            <EditedHeaderFooter document={document} />
          </div>
        </div>
        <PageNumber {...props} />
      </div>
    </>
  );
}
