/*
 * Shows either an empty desk that asks for a file or the editor with the open book under a header.
 * A file comes in by drop or by a file button, and both ways lead to `open` of `useBook`. That
 * hook also holds the state of the book and gets the changes and errors that the editor reports.
 */
import "./WritingPage.css";
import { type DragEvent, useRef } from "react";
import { DocxEditor } from "../editor/widget/DocxEditor";
import type { DocxEditorHandle } from "../editor/widget/DocxEditorHandle";
import { Button } from "../ui/Button";
import { keepFocus } from "../ui/keepFocus";
import { Notice } from "../ui/Notice";
import { FileButton } from "./FileButton";
import { useBook } from "./useBook";

/** A desk with one manuscript on it. */
export function WritingPage() {
  // Empty while no book is open, since the editor is mounted only with one.
  const editor = useRef<DocxEditorHandle>(null);
  const { book, isChanged, message, open, save, noteChange, noteError } = useBook(editor);

  const handleDrop = (event: DragEvent) => {
    const file = event.dataTransfer.files[0];
    if (!file) return; // text that is dragged belongs to the editor
    // Otherwise the browser would handle the dropped file itself, for instance by leaving this
    // page for it.
    event.preventDefault();
    open(file);
  };

  return (
    <main className="writing-page" onDragOver={allowFiles} onDrop={handleDrop}>
      {book && (
        // biome-ignore lint/a11y/noStaticElementInteractions: the text keeps the keyboard.
        <header onMouseDown={keepFocus}>
          <h1 className="ui-book" title={book.name}>
            {book.name.replace(/\.docx$/i, "")}
          </h1>
          {isChanged && <span className="unsaved">Unsaved</span>}
          <FileButton onFile={open}>Open</FileButton>
          <Button variant="filled" size="small" onClick={save}>
            Save
          </Button>
        </header>
      )}
      {message && <Notice type="error">{message}</Notice>}
      {book ? (
        <DocxEditor
          ref={editor}
          documentBuffer={book.bytes}
          onChange={noteChange}
          onError={noteError}
        />
      ) : (
        <section className="empty-desk">
          <h1>Quillet</h1>
          <p>Drop a manuscript here and write on.</p>
          <FileButton onFile={open}>Choose a file</FileButton>
        </section>
      )}
    </main>
  );
}

/**
 * An element gets a drop only if the default of dragover is prevented. The files themselves can't
 * be read before the drop, so their presence is told from `types`.
 */
function allowFiles(event: DragEvent): void {
  if (event.dataTransfer.types.includes("Files")) event.preventDefault();
}
