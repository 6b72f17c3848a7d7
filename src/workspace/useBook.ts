import { useEffect, useRef, useState } from "react";
import { repackDocx } from "../docx/save/repackDocx";
import type { PagedEditorHandle } from "../editor/paged/pipeline/PagedEditorHandle";
import { ExtensionManager } from "../editor/schema/extensionManager";
import { createStarterKit } from "../editor/schema/starterKit";
import type { Document } from "../model/document";
import { loadDocumentFonts } from "../model/webFonts";
import { offerDownload } from "./offerDownload";
import { readBook } from "./readBook";

export interface Book {
  /** Another for every opened file, and so for every editor. */
  id: number;
  name: string;
  document: Document;
  extensionManager: ExtensionManager;
}

/** How long the first page waits for its fonts: without them it would be laid out twice. */
const FONT_PATIENCE_MS = 1000;

/** The book on the desk: read from a file, written on, and saved to a file again. */
export function useBook() {
  const [book, setBook] = useState<Book | null>(null);
  const [isChanged, setIsChanged] = useState(false);
  /** One sentence on what is going on or has gone wrong. */
  const [message, setMessage] = useState("");
  const lastId = useRef(0);
  const stopReading = useRef(() => {});
  useEffect(() => () => stopReading.current(), []);
  useEffect(() => (isChanged ? askBeforeLeaving() : undefined), [isChanged]);

  const open = (file: File) => {
    if (isChanged && !window.confirm(`Close ${book?.name} without saving your changes?`)) return;
    const { name } = file;
    const id = ++lastId.current;
    const extensionManager = createExtensionManager();
    setMessage(`Opening ${name} …`);
    let isShown = false;
    let newest: Document;
    stopReading.current();
    stopReading.current = readBook(file, {
      onDocument: async (document) => {
        newest = document;
        await Promise.race([loadDocumentFonts(document), wait(FONT_PATIENCE_MS)]);
        if (id !== lastId.current) return; // another file has been chosen since
        setBook({ id, name, document: newest, extensionManager });
        if (isShown) return; // the author may have written on it already
        isShown = true;
        setIsChanged(false);
        setMessage("");
      },
      onError: (reason) => setMessage(`${name} can’t be opened: ${withoutPrefix(reason)}.`),
    });
  };

  const save = async (editor: PagedEditorHandle | null) => {
    const text = editor?.getState()?.doc;
    const document = editor?.getDocument();
    if (!book || !document) return;
    try {
      offerDownload(book.name, await repackDocx(document));
      if (editor?.getState()?.doc === text) setIsChanged(false); // nothing was written meanwhile
      setMessage("");
    } catch (error) {
      setMessage(`${book.name} can’t be saved: ${withoutPrefix(String(error))}.`);
    }
  };

  return { book, isChanged, message, open, save, noteChange: () => setIsChanged(true) };
}

function createExtensionManager(): ExtensionManager {
  const manager = new ExtensionManager(createStarterKit());
  manager.buildSchema();
  manager.initializeRuntime();
  return manager;
}

function askBeforeLeaving(): () => void {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  window.addEventListener("beforeunload", ask);
  return () => window.removeEventListener("beforeunload", ask);
}

/** Messages begin with the step that failed, which says nothing to the author. */
const withoutPrefix = (message: string) => message.replace(/^[^:]*: /, "");

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
