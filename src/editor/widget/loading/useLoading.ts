import { useEffect, useEffectEvent, useLayoutEffect, useState } from "react";
import { flushSync } from "react-dom";
import type { Document, RestOfDocument } from "../../../model/document";
import { pause } from "../../../model/pause";
import { loadDocumentFonts, onFontsLoaded } from "../../../model/webFonts";
import { prepareText } from "../../state/convert/toProseDoc";
import type { DocxEditorProps } from "../DocxEditorProps";
import { readDocx } from "./readDocx";

/** How long the first page waits for its fonts: without them it would be laid out twice. */
const FONT_PATIENCE_MS = 1000;

type Source = ArrayBuffer | Document;

/** What has become of the bytes or the document that the host gave last. */
export type Loading =
  | Readonly<{ type: "none" | "reading"; id: number; source?: Source }>
  | Readonly<{ type: "failed"; id: number; source: Source; message: string }>
  | OpenLoading;

export type OpenLoading = Readonly<{
  type: "open";
  id: number;
  source: Source;
  document: Document;
  /** What follows when the document is only the beginning of a long one. */
  rest?: RestOfDocument;
}>;

/**
 * Reads what the host gives, and begins anew when it gives something else. `fail` is for whoever can't
 * show what was read.
 */
export function useLoading(props: DocxEditorProps) {
  const given = props.documentBuffer ?? props.document;
  const [loading, setLoading] = useState(() => startLoading(0, given));
  const isNew = given !== undefined && given !== loading.source;
  const current = isNew ? startLoading(loading.id + 1, given) : loading;
  if (isNew) setLoading(current);

  const { id, source } = current;
  const fail = (message: string) => {
    if (source) setLoading({ id, source, type: "failed", message });
    props.onError?.(new Error(message));
  };
  const failReading = useEffectEvent(fail);
  // The document is read while the browser still draws what stands around it.
  useLayoutEffect(() => {
    if (!source) return;
    if (isDocument(source)) {
      loadFonts(source);
      return;
    }
    let isOver = false;
    const stopReading = readDocx(source, {
      onDocument: async (document) => {
        const fonts = Promise.race([loadFonts(document), pause(FONT_PATIENCE_MS)]);
        await prepareText(document);
        await fonts;
        if (isOver) return;
        // The editor and its first pages in one go: drawn by itself, the empty editor would hold them up.
        flushSync(() => setLoading({ id, source, type: "open", document }));
      },
      onRest: (rest) => {
        if (!isOver) setLoading((now) => (now.type === "open" ? { ...now, rest } : now));
      },
      onError: (message) => {
        isOver = true;
        failReading(message);
      },
    });
    return () => {
      isOver = true;
      stopReading();
    };
  }, [id, source]);

  const { onFontsLoaded: handleFonts } = props;
  useEffect(() => (handleFonts ? onFontsLoaded(() => handleFonts()) : undefined), [handleFonts]);
  return { loading: current, fail };
}

function startLoading(id: number, source: Source | undefined): Loading {
  if (!source) return { type: "none", id };
  if (!isDocument(source)) return { type: "reading", id, source };
  return { type: "open", id, source, document: source };
}

const isDocument = (source: Source): source is Document => "package" in source;

export const loadFonts = (document: Document) =>
  loadDocumentFonts(document).catch((error) =>
    console.warn("Failed to load document fonts:", error),
  );
