import "./WritingPage.css";
import { type DragEvent, useRef, useState } from "react";
import { PagedEditor } from "../editor/paged/PagedEditor";
import type { PagedEditorHandle } from "../editor/paged/pipeline/PagedEditorHandle";
import type { HeaderFooter } from "../model/document";
import type { HeaderFooterReference } from "../model/section";
import { FileButton } from "./FileButton";
import { PageNumber } from "./PageNumber";
import { useBook } from "./useBook";

/** A desk with one manuscript on it. */
export function WritingPage() {
  const { book, isChanged, message, open, save, noteChange } = useBook();
  const editor = useRef<PagedEditorHandle>(null);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const [pageCount, setPageCount] = useState(0);
  const { headers, footers, document: body } = book?.document.package ?? {};
  const section = body?.finalSectionProperties;

  const handleDrop = (event: DragEvent) => {
    const file = event.dataTransfer.files[0];
    if (!file) return; // text that is dragged belongs to the editor
    event.preventDefault();
    open(file);
  };

  return (
    <main className="writing-page" onDragOver={allowFiles} onDrop={handleDrop}>
      {book && (
        <header>
          <h1 title={book.name}>{book.name.replace(/\.docx$/i, "")}</h1>
          {isChanged && <span className="unsaved">Unsaved</span>}
          {pageCount > 0 && <PageNumber scroller={scroller} pageCount={pageCount} />}
          <FileButton onFile={open}>Open</FileButton>
          <button
            type="button"
            className="button primary"
            onMouseDown={(event) => event.preventDefault()} // the text keeps the keyboard
            onClick={() => save(editor.current)}
          >
            Save
          </button>
        </header>
      )}
      {message && <output>{message}</output>}
      {book ? (
        <PagedEditor
          key={book.id}
          ref={editor}
          document={book.document}
          styles={book.document.package.styles}
          theme={book.document.package.theme}
          sectionProperties={section}
          headerContent={findDefault(section?.headerReferences, headers)}
          footerContent={findDefault(section?.footerReferences, footers)}
          extensionManager={book.extensionManager}
          scrollContainerRef={setScroller}
          onLayoutChange={setPageCount}
          onDocumentChange={noteChange}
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

const findDefault = (
  references: readonly HeaderFooterReference[] = [],
  contents: ReadonlyMap<string, HeaderFooter> | undefined,
) => contents?.get(references.find(({ type }) => type === "default")?.rId ?? "");

function allowFiles(event: DragEvent): void {
  if (event.dataTransfer.types.includes("Files")) event.preventDefault();
}
