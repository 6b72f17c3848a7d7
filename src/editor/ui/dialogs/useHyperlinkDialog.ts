/*
 * Keeps whether the link dialog is open and what it starts with; the operations replace or flip
 * that state and stay the same functions from render to render.
 */
import { useMemo, useState } from "react";
import type { HyperlinkData } from "./HyperlinkDialog";

export interface HyperlinkDialogState {
  isOpen: boolean;
  /** Whether it was opened on a link that is there already. */
  isEditing: boolean;
  selectedText?: string;
  initialData?: HyperlinkData;
}

export function useHyperlinkDialog() {
  const [state, setState] = useState<HyperlinkDialogState>({ isOpen: false, isEditing: false });
  const operations = useMemo(
    () => ({
      // The whole state is replaced, so initialData of an earlier edit does not get into a new
      // link.
      openInsert: (selectedText?: string) =>
        setState({ isOpen: true, isEditing: false, selectedText }),
      openEdit: (link: HyperlinkData) =>
        setState({
          isOpen: true,
          isEditing: true,
          selectedText: link.displayText,
          initialData: { ...link }, // a new record fills the fields anew
        }),
      // Only isOpen changes; text and link stay until the next opening.
      close: () => setState((before) => ({ ...before, isOpen: false })),
      toggle: () => setState((before) => ({ ...before, isOpen: !before.isOpen })),
    }),
    [],
  );
  return { state, ...operations };
}
