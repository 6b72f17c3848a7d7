import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useState } from "react";
import { useDocumentHistory } from "../state/history/useDocumentHistory";
import type { DocxEditorProps } from "./DocxEditorProps";
import { EditorLayout } from "./EditorLayout";
import { EditorRoot } from "./EditorRoot";
import { ErrorBoundary } from "./errors/ErrorBoundary";
import { ErrorProvider } from "./errors/ErrorProvider";
import { hasSamePages } from "./history/hasSamePages";
import { useUndoKeys } from "./history/useUndoKeys";
import { continueText } from "./loading/continueText";
import type { OpenLoading } from "./loading/useLoading";
import { OpenDocument, OpenDocumentContext } from "./OpenDocument";

interface DocumentEditorProps {
  ref: Ref<OpenDocument>;
  loaded: OpenLoading;
  zoom: number;
  onZoomChange: (zoom: number) => void;
  /** What follows the beginning can't be shown. */
  onError: (message: string) => void;
  /** Those of the widget. */
  props: DocxEditorProps;
}

/** One document, from its first page on the screen until another one is opened. */
export function DocumentEditor(editor: DocumentEditorProps) {
  const { ref, loaded, zoom, onZoomChange, props } = editor;
  const history = useDocumentHistory(loaded.document, {
    maxEntries: 100,
    groupingInterval: 500,
    canJoin: hasSamePages, // a new margin is no part of the words around it
    enableKeyboardShortcuts: false, // the text has a history of its own, and both step together
  });
  const [openDocument] = useState(() => new OpenDocument(history));
  Object.assign(openDocument, { props, zoom });
  useImperativeHandle(ref, () => openDocument, [openDocument]);

  const { rest } = loaded;
  const fail = useEffectEvent(editor.onError);
  useEffect(
    () => (rest ? continueText(openDocument, rest, (message) => fail(message)) : undefined),
    [openDocument, rest],
  );
  useUndoKeys(openDocument);

  return (
    <OpenDocumentContext value={openDocument}>
      <ErrorProvider>
        <ErrorBoundary
          onError={(error) => {
            props.onChange?.(openDocument.getDocument()); // with the last letters
            props.onError?.(error);
          }}
        >
          <EditorRoot {...props}>
            <EditorLayout
              document={history.state}
              zoom={zoom}
              onZoomChange={onZoomChange}
              props={props}
            />
          </EditorRoot>
        </ErrorBoundary>
      </ErrorProvider>
    </OpenDocumentContext>
  );
}
