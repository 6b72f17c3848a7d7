/*
 * Joins the formatting actions to what they open and to the keys that call them. An action sets
 * state here, the state decides which dialog is rendered, and closing the dialog resets it. The
 * same actions object goes to the caller and to the key handling, so both do the same.
 */
import { type ReactNode, useContext, useMemo, useState } from "react";
import { useHyperlinkDialog } from "../../ui/dialogs/useHyperlinkDialog";
import type { useFindReplace } from "../../ui/find/useFindReplace";
import { ErrorContext } from "../errors/ErrorProvider";
import { useOpenDocument } from "../OpenDocument";
import { createFormattingActions, type FormattingActions } from "./createFormattingActions";
import { ImageDialog, LinkDialog, TableDialog } from "./FormattingDialogs";
import { usePageKeys } from "./usePageKeys";

type FindPanel = Pick<ReturnType<typeof useFindReplace>, "openFind" | "openReplace">;

interface Formatting {
  /** For the toolbar. */
  actions: FormattingActions;
  /** To be rendered beside the pages. */
  dialog: ReactNode;
}

/** Lets the author format the open document: with the toolbar, with keys and in dialogs. */
export function useFormatting({ openFind, openReplace }: FindPanel): Formatting {
  const openDocument = useOpenDocument();
  const notices = useContext(ErrorContext);
  const { state: link, openInsert, openEdit, close: closeLink } = useHyperlinkDialog();
  // One value for both dialogs, so that opening one replaces the other.
  const [properties, setProperties] = useState<"table" | "image" | null>(null);
  const closeProperties = () => setProperties(null);
  // Kept between renders, because the key listener is taken off and added again whenever this
  // object changes.
  const actions = useMemo(
    () =>
      createFormattingActions(openDocument, {
        // With the cursor in a link that link is edited; otherwise the selected text is handed to
        // a new one.
        openLink: ({ link, selectedText }) => (link ? openEdit(link) : openInsert(selectedText)),
        openTableProperties: () => setProperties("table"),
        openImageProperties: () => setProperties("image"),
        openFind,
        openReplace,
        tell: (message) => notices?.showInfo(message),
      }),
    [openDocument, openInsert, openEdit, openFind, openReplace, notices?.showInfo],
  );
  usePageKeys(openDocument, actions);
  return {
    actions,
    dialog: (
      <>
        {link.isOpen && <LinkDialog state={link} onClose={closeLink} />}
        {properties === "table" && <TableDialog onClose={closeProperties} />}
        {properties === "image" && <ImageDialog onClose={closeProperties} />}
      </>
    ),
  };
}
