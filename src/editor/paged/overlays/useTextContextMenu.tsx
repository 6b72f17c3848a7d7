import { type MouseEvent, useCallback, useState } from "react";
import type { PagedView } from "../pipeline/PagedView";
import { runTextContextCommand } from "./runTextContextCommand";
import { TextContextMenu, type TextContextMenuState } from "./TextContextMenu";

/** Pixels that the menu needs to the right and below. */
const MENU_WIDTH = 190;
const MENU_HEIGHT = 180;

/** Painted parts that are not the text: there the browser shows its own menu. */
const OTHER_PARTS = [
  ".layout-page-header",
  ".layout-page-footer",
  ".hf-inline-editor",
  ".layout-table-resize-handle",
  ".layout-table-row-resize-handle",
].join();

/** The menu of a right click on the pages, and the handler that opens it. */
export function useTextContextMenu(paged: PagedView) {
  const [textContextMenu, setTextContextMenu] = useState<TextContextMenuState | null>(null);
  const close = useCallback(() => setTextContextMenu(null), []);

  const handlePagesContextMenu = (event: MouseEvent) => {
    const { state } = paged;
    if (!state || (event.target instanceof Element && event.target.closest(OTHER_PARTS))) return;
    event.preventDefault();
    event.stopPropagation();
    setTextContextMenu({
      x: Math.min(event.clientX, window.innerWidth - MENU_WIDTH),
      y: Math.min(event.clientY, window.innerHeight - MENU_HEIGHT),
      hasSelection: !state.selection.empty,
    });
  };

  const menu = textContextMenu && (
    <TextContextMenu
      {...textContextMenu}
      readOnly={paged.props.readOnly ?? false}
      onClose={close}
      onCommand={(command) => {
        close();
        runTextContextCommand(paged, command);
      }}
    />
  );
  return { menu, handlePagesContextMenu };
}
