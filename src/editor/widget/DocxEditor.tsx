/*
 * Chooses what stands on the screen by the state of loading: an indicator, an error, a placeholder
 * or the opened document. The zoom and the host's handle are kept above that choice, so they
 * outlast a change of document, while DocumentEditor is mounted anew for each loading id. An error
 * from it goes back into the loading state through fail.
 */
import { type Ref, useRef, useState } from "react";
import { DefaultLoadingIndicator } from "../../ui/DefaultLoadingIndicator";
import { ParseError } from "../../ui/ParseError";
import { DocumentEditor } from "./DocumentEditor";
import type { DocxEditorHandle } from "./DocxEditorHandle";
import type { DocxEditorProps } from "./DocxEditorProps";
import { EditorRoot } from "./EditorRoot";
import { useLoading } from "./loading/useLoading";
import type { OpenDocument } from "./OpenDocument";
import { useDocxEditorHandle } from "./useDocxEditorHandle";

/** Opens a DOCX, lets the author write on its pages and gives it back as a DOCX. */
export function DocxEditor({ ref, ...props }: DocxEditorProps & { ref?: Ref<DocxEditorHandle> }) {
  const { loading, fail } = useLoading(props);
  const [zoom, setZoom] = useState(props.initialZoom ?? 1);
  // Null at first, and filled through the ref of DocumentEditor, so the handle has to reckon with
  // null.
  const openDocument = useRef<OpenDocument>(null);
  useDocxEditorHandle(ref, { loading, openDocument, zoom, setZoom });
  // There is no default: a new type of loading needs its own case here, or nothing is returned for
  // it.
  switch (loading.type) {
    case "reading":
      return (
        <EditorRoot view="loading" {...props}>
          {props.loadingIndicator ?? <DefaultLoadingIndicator />}
        </EditorRoot>
      );
    case "failed":
      return (
        <EditorRoot view="error" {...props}>
          <ParseError message={loading.message} />
        </EditorRoot>
      );
    case "none":
      return (
        <EditorRoot view="empty" {...props}>
          {props.placeholder ?? <p>No document is open.</p>}
        </EditorRoot>
      );
    case "open":
      // Nothing of one document lives on in the next, save for the zoom.
      return (
        <DocumentEditor
          key={loading.id}
          ref={openDocument}
          loaded={loading}
          zoom={zoom}
          onZoomChange={setZoom}
          onError={fail}
          props={props}
        />
      );
  }
}
