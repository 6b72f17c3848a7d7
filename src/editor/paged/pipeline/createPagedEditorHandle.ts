/*
 * Turns a driver into the handle that a host holds: each call is passed on to the editing view,
 * the shared view state or the driver at that moment, and while no editing view is attached the
 * answers are null or false and commands to it do nothing.
 */
import { findRunAtCaret } from "./caretPlace";
import type { LayoutDriver } from "./LayoutDriver";
import type { PagedEditorHandle } from "./PagedEditorHandle";
import { scrollToPosition } from "./scrollToPosition";

export function createPagedEditorHandle(driver: LayoutDriver): PagedEditorHandle {
  // Read at every call: the editing view comes and goes.
  const paged = () => driver.paged;
  const editing = () => driver.paged.editing;
  return {
    getDocument: () => editing()?.getDocument() ?? null,
    getState: () => editing()?.getState() ?? null,
    getView: () => editing()?.getView() ?? null,
    focus: () => paged().focusEditing(),
    blur: () => {
      editing()?.blur();
      // The overlays keep a focus flag of their own, which focusEditing sets; it is cleared here
      // even when no editing view is attached.
      paged().updateOverlays({ isFocused: false });
    },
    isFocused: () => editing()?.isFocused() ?? false,
    dispatch: (transaction) => editing()?.dispatch(transaction),
    undo: () => editing()?.undo() ?? false,
    redo: () => editing()?.redo() ?? false,
    setSelection: (anchor, head) => editing()?.setSelection(anchor, head),
    getLayout: () => driver.getLayout(),
    relayout: () => driver.relayout(),
    scrollToPosition: (pos) => scrollToPosition(paged(), pos),
    getCaretPosition: () => paged().getOverlays().caretPosition,
    findCaretRun: () => findRunAtCaret(paged(), paged().state?.selection.head ?? 0),
  };
}
