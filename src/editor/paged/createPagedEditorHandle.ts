/*
 * Gives the owner of the editor a fixed set of calls that reach through the driver to whatever
 * editing view is there at the moment. The same handle therefore stays valid when that view is
 * replaced.
 */
import type { LayoutDriver } from "./LayoutDriver";
import type { PagedEditorHandle } from "./PagedEditorHandle";
import { scrollToPosition } from "./scrollToPosition";

export function createPagedEditorHandle(driver: LayoutDriver): PagedEditorHandle {
  // Read at every call: the editing view comes and goes.
  const view = () => driver.view;
  // While there is no editing view, questions are answered with null or false, and commands to it
  // do nothing.
  const editing = () => driver.view.editing;
  return {
    getDocument: () => editing()?.getDocument() ?? null,
    getState: () => editing()?.getState() ?? null,
    getView: () => editing()?.getView() ?? null,
    focus: () => view().focusEditing(),
    blur: () => {
      editing()?.blur();
      // The overlays keep their own note of the focus, which is cleared here even without an
      // editing view.
      view().updateOverlays({ isFocused: false });
    },
    isFocused: () => editing()?.isFocused() ?? false,
    dispatch: (transaction) => editing()?.dispatch(transaction),
    undo: () => editing()?.undo() ?? false,
    redo: () => editing()?.redo() ?? false,
    setSelection: (anchor, head) => editing()?.setSelection(anchor, head),
    getLayout: () => view().pipeline.layout,
    relayout: () => driver.relayout(),
    scrollToPosition: (pos) => scrollToPosition(view(), pos),
    getCaretPosition: () => view().getOverlays().caretPosition,
  };
}
