import { useState } from "react";
import type { ScreenDialogProps } from "../editing/screenParts";
import { readPages, toSection } from "./manuscriptPages";
import { PageSetupModal } from "./PageSetupModal";

export function ScreenPageSetup({ openBook, onClose }: ScreenDialogProps) {
  const editor = openBook.docxEditorRef.current;
  const [document] = useState(() => editor?.getDocument());
  if (!document) return null;
  const current = readPages(document);
  return (
    <PageSetupModal
      current={current}
      onClose={onClose}
      onApply={(geometry) => {
        editor?.changePages(toSection(geometry, current));
        onClose();
      }}
    />
  );
}
