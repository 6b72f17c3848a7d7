import { useRef } from "react";
import { createPortal } from "react-dom";
import { WorldMap } from "../../../components/editor/WorldMap";
import type { DocxEditorHandle } from "../../../editor/widget/DocxEditorHandle";
import { useModal } from "../../../ui/useModal";
import { useWorldMapChanges } from "../saving/useWorldMapChanges";
import { type ScreenPartProps, useOpenBookState } from "../screenParts";
import { useBookOnPages } from "./useBookOnPages";

interface WorldMapLayerProps extends ScreenPartProps {
  onClose: () => void;
  onOpenSettings: () => void;
}

/** The story's map over the whole window. What is typed there is not for the text. */
export function WorldMapLayer({ openBook, session, onClose, onOpenSettings }: WorldMapLayerProps) {
  const { book } = useOpenBookState(openBook);
  const bookOnPages = useBookOnPages(book, openBook.storyPages);
  const changes = useWorldMapChanges({ openBook, session });
  const layer = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLDivElement>(null);
  useModal(layer, panel);
  return createPortal(
    <div ref={layer} className="world-map-layer">
      <div ref={panel} tabIndex={-1}>
        <WorldMap
          // It begins at the author's page, and has to know the pages by then.
          key={bookOnPages ? "ready" : "loading"}
          book={bookOnPages ?? { id: book.id, title: book.title }}
          user={session.user}
          progress={progressOfCaret(openBook.docxEditorRef.current)}
          onClose={onClose}
          onOpenSettings={onOpenSettings}
          onPositionsSave={changes.add}
        />
      </div>
    </div>,
    document.body,
  );
}

/** From 0 on the first page to 1 on the last one. */
function progressOfCaret(editor: DocxEditorHandle | null): number {
  const pageCount = editor?.getTotalPages() ?? 1;
  return editor && pageCount > 1 ? (editor.getCurrentPage() - 1) / (pageCount - 1) : 0;
}
