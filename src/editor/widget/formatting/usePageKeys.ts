import type { Command } from "prosemirror-state";
import { useEffect } from "react";
import { focusablesIn } from "../../../ui/moveFocus";
import { isNewestLayer } from "../../../ui/useDismiss";
import { isSilenced } from "../../../ui/useModal";
import { handleKeys } from "../../schema/base/keyBindings";
import { deleteTableIfSelected } from "../../schema/tables/deleteTable";
import { formatShortcut } from "../../ui/commands/formatCommands";
import { WIDGET_COMMANDS } from "../../ui/commands/widgetCommands";
import type { OpenDocument } from "../OpenDocument";
import type { FormattingActions } from "./createFormattingActions";

/** The keys that work while the author writes, and wherever else on the page nobody types. */
export function usePageKeys(openDocument: OpenDocument, actions: FormattingActions): void {
  useEffect(() => {
    const isReadOnly = () => Boolean(openDocument.props.readOnly);
    const act = (action: () => void) => () => {
      action();
      return true;
    };
    const { find, replace, insertLink, print } = WIDGET_COMMANDS;
    const handleAnywhere = handleKeys({
      [find.keys]: act(actions.openFind),
      [replace.keys]: act(() => (isReadOnly() ? actions.openFind() : actions.openReplace())),
      [insertLink.keys]: act(actions.openLink),
      [print.keys]: act(actions.onPrint),
      "Alt-F10": () => focusToolbar(openDocument),
    });
    const deleteTable: Command = (state, dispatch) =>
      !isReadOnly() && deleteTableIfSelected(state, dispatch);
    const handleInText = handleKeys({ Delete: deleteTable, Backspace: deleteTable });

    const handleKey = (event: KeyboardEvent) => {
      const view = openDocument.getBodyView();
      if (!view || event.defaultPrevented || isSilenced(view.dom)) return;
      if (leadsToText(event) && !openDocument.getActiveEditorView()?.hasFocus())
        openDocument.focusActiveEditor();
      if (!handleAnywhere(view, event)) {
        if (isInField(event, openDocument)) return;
        const action = formatShortcut(event);
        if (action) actions.onFormat(action);
        else if (!handleInText(view, event)) return;
      }
      event.preventDefault();
    };
    document.addEventListener("keydown", handleKey);
    return () => document.removeEventListener("keydown", handleKey);
  }, [openDocument, actions]);
}

/**
 * Escape leads there from everywhere, unless something is open that it closes; and so does a letter
 * when what had the focus is gone.
 */
const leadsToText = ({ key, isComposing }: KeyboardEvent): boolean =>
  key === "Escape"
    ? !isComposing && isNewestLayer(document.body)
    : /^\S$/u.test(key) && document.activeElement === document.body;

const FIELDS = "input, textarea, select, [contenteditable]";

/** Whether the key belongs to a field, and not to the text that the author writes. */
function isInField({ target }: KeyboardEvent, openDocument: OpenDocument): boolean {
  if (!(target instanceof Element) || openDocument.getActiveEditorView()?.dom.contains(target))
    return false;
  return target.closest(FIELDS) !== null;
}

/** From there the arrow keys lead on, and Escape leads back. */
function focusToolbar({ contentElement }: OpenDocument): boolean {
  const toolbar = contentElement?.closest(".docx-editor")?.querySelector("[role='toolbar']");
  const first = toolbar && focusablesIn(toolbar)[0];
  first?.focus();
  return Boolean(first);
}
