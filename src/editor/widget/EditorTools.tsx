/*
 * Shows the toolbar with its ruler, the find panel and the dialog of the formatting actions. The
 * state of finding is made here and given both to useFormatting, whose actions go to the toolbar,
 * and to the panel. The panel and the dialog stand outside the toolbar's condition, so they can
 * open while it is hidden.
 */
import type { Document } from "../../model/document";
import { cn } from "../../ui/cn";
import { useFindReplace } from "../ui/find/useFindReplace";
import { CommentsToggle, useIsSidebarShown } from "./comments/CommentsToggle";
import type { DocxEditorProps } from "./DocxEditorProps";
import { FindPanel } from "./find/FindPanel";
import type { PageMatch } from "./find/findOnPages";
import { EditorToolbar } from "./formatting/EditorToolbar";
import { useFormatting } from "./formatting/useFormatting";
import { TopRuler } from "./rulers/PageRulers";

interface EditorToolsProps {
  document: Document;
  zoom: number;
  onZoomChange: (zoom: number) => void;
  /** Those of the widget. */
  props: DocxEditorProps;
}

/** The toolbar and what it opens. Without a toolbar on the screen, its keys work all the same. */
export function EditorTools({ document, zoom, onZoomChange, props }: EditorToolsProps) {
  // The toolbar is shown unless the host says otherwise, but readOnly wins: showToolbar true with
  // readOnly true shows none, and the top ruler goes with it.
  const { showToolbar = true, readOnly = false, toolbarExtra } = props;
  const find = useFindReplace<PageMatch>();
  // Called whether or not the toolbar is drawn; moving it into the toolbar would take the dialog
  // away with it.
  const { actions, dialog } = useFormatting(find);
  const isSidebarShown = useIsSidebarShown();
  return (
    <>
      {showToolbar && !readOnly && (
        <div
          className={cn(
            "docx-editor__toolbar",
            isSidebarShown && "docx-editor__toolbar--beside-comments",
          )}
        >
          <EditorToolbar
            document={document}
            zoom={zoom}
            onZoomChange={onZoomChange}
            actions={actions}
            props={props}
          >
            <CommentsToggle />
            {toolbarExtra}
          </EditorToolbar>
          {props.showRuler && <TopRuler zoom={zoom} unit={props.rulerUnit} />}
        </div>
      )}
      {find.state.isOpen && <FindPanel find={find} />}
      {dialog}
    </>
  );
}
