/*
 * Keeps the open book, whether it has unsaved changes, and what went wrong with the last save. The
 * caller has to pass the editor's changes to `noteChange` and its errors to `noteError`, as
 * nothing here listens to the editor. The change mark decides whether opening another file asks
 * first and whether the browser warns before the page is left.
 */
import { type RefObject, useEffect, useRef, useState } from "react";
import type { DocxEditorHandle } from "../editor/widget/DocxEditorHandle";
import { offerDownload } from "./offerDownload";

interface Book {
  name: string;
  bytes: ArrayBuffer;
}

/** The book on the desk: chosen as a file, written on in the editor, and saved to a file again. */
export function useBook(editor: RefObject<DocxEditorHandle | null>) {
  const [book, setBook] = useState<Book | null>(null);
  const [isChanged, setIsChanged] = useState(false);
  /** What has gone wrong with the last save. */
  const [message, setMessage] = useState("");
  // A ref and not state, because `save` has to see an error that is noted while it is still
  // waiting for the editor.
  const lastError = useRef<Error>(null);
  useEffect(() => (isChanged ? askBeforeLeaving() : undefined), [isChanged]);

  const open = async (file: File) => {
    if (isChanged && !window.confirm(`Close ${book?.name} without saving your changes?`)) return;
    lastError.current = null;
    setBook({ name: file.name, bytes: await file.arrayBuffer() });
    setIsChanged(false);
    setMessage("");
  };

  const save = async () => {
    // ProseMirror puts a new document in place of the old one at each change of the text, so
    // comparing the two objects before and after the save shows whether anything was written in
    // between.
    const readText = () => editor.current?.getEditorRef()?.getState()?.doc;
    const text = readText();
    const bytes = await editor.current?.save();
    if (!book) return;
    if (bytes) {
      offerDownload(book.name, bytes);
      if (readText() === text) setIsChanged(false); // nothing was written meanwhile
    }
    const reason = lastError.current?.message ?? "it is still being read";
    setMessage(bytes ? "" : `${book.name} can’t be saved: ${reason}`);
  };

  return {
    book,
    isChanged,
    message,
    open,
    save,
    noteChange: () => setIsChanged(true),
    noteError: (error: Error) => {
      lastError.current = error;
    },
  };
}

function askBeforeLeaving(): () => void {
  // Preventing the default of this event makes the browser show its own question.
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  window.addEventListener("beforeunload", ask);
  return () => window.removeEventListener("beforeunload", ask);
}
