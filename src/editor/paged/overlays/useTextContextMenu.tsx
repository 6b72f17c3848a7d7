import { type MouseEvent, useCallback, useState } from "react";
import { selectUnderMouse } from "../input/pagesMouse";
import type { PagedView } from "../pipeline/PagedView";
import { runTextContextCommand } from "./runTextContextCommand";
import { TextContextMenu, type TextContextMenuState } from "./TextContextMenu";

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
    const { target, clientX, clientY, nativeEvent } = event;
    if (!paged.state || !(target instanceof Element) || target.closest(OTHER_PARTS)) return;
    event.preventDefault();
    event.stopPropagation();
    if (!paged.props.readOnly) selectUnderMouse(paged, target, event);
    setTextContextMenu({
      x: clientX,
      y: clientY,
      hasSelection: !paged.state.selection.empty,
      // Only a key asks without a pointer.
      takesFocus: nativeEvent instanceof PointerEvent && !nativeEvent.pointerType,
    });
  };

  const menu = textContextMenu && (
    <TextContextMenu
      {...textContextMenu}
      readOnly={paged.props.readOnly ?? false}
      onClose={close}
      onCommand={(command) => runTextContextCommand(paged, command)}
    />
  );
  return { menu, handlePagesContextMenu };
}
