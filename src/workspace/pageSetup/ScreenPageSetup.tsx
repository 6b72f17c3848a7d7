/*
 * Joins the page setup dialog to the open editor. The present page is read from the editor's
 * document, and an applied choice is made into a section for editor.changePages, whose answer
 * decides whether the dialog closes.
 */
import { useState } from "react";
import type { ScreenDialogProps } from "../editing/screenParts";
import { readPages, toSection } from "./manuscriptPages";
import { PageSetupModal, type PageSetupModalProps } from "./PageSetupModal";
import { PAGE_SIZE_PRESETS } from "./pageSizePresets";

export function ScreenPageSetup({ openBook, onClose }: ScreenDialogProps) {
  const editor = openBook.docxEditorRef.current;
  // Asked for once, when the component mounts; later renders keep that document.
  const [document] = useState(() => editor?.getDocument());
  if (!editor || !document) return null;
  const current = readPages(document);
  const handleApplyPageSetup: PageSetupModalProps["onApply"] = async (
    presetId,
    orientation,
    margins,
  ) => {
    const preset = PAGE_SIZE_PRESETS.find(({ id }) => id === presetId);
    // An id that no preset has gives false before the editor is touched.
    const ok =
      preset !== undefined &&
      editor.changePages(toSection({ preset, orientation, margins }, current));
    // The dialog disables Apply for several sections, so a failure here is told as the unreadable
    // one.
    return { ok, multiSection: false };
  };
  return <PageSetupModal current={current} onClose={onClose} onApply={handleApplyPageSetup} />;
}
