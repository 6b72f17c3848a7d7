import { useEffect } from "react";
import { tableAttrs } from "../../schema/base/nodeAttrs";
import { setTableProperties } from "../../schema/commands";
import { HyperlinkDialog } from "../../ui/dialogs/HyperlinkDialog";
import { ImagePropertiesDialog } from "../../ui/dialogs/ImagePropertiesDialog";
import { TablePropertiesDialog } from "../../ui/dialogs/TablePropertiesDialog";
import type { HyperlinkDialogState } from "../../ui/dialogs/useHyperlinkDialog";
import { useOpenDocument } from "../OpenDocument";
import { changeImage } from "./changeImage";
import { applyLink, removeLink } from "./links";
import { runCommand } from "./runCommand";

interface DialogProps {
  onClose: () => void;
}

export function LinkDialog({ state, onClose }: DialogProps & { state: HyperlinkDialogState }) {
  const openDocument = useOpenDocument();
  useTextAfterwards();
  return (
    <HyperlinkDialog
      {...state}
      onClose={onClose}
      onSubmit={(link) => {
        applyLink(openDocument, link);
        onClose();
      }}
      onRemove={() => {
        removeLink(openDocument);
        onClose();
      }}
    />
  );
}

export function TableDialog({ onClose }: DialogProps) {
  const openDocument = useOpenDocument();
  useTextAfterwards();
  const table = openDocument.selection.getSnapshot().pmTableContext?.table;
  return (
    <TablePropertiesDialog
      isOpen
      onClose={onClose}
      onApply={(properties) => runCommand(openDocument, setTableProperties(properties))}
      currentProps={table && tableAttrs(table)}
    />
  );
}

export function ImageDialog({ onClose }: DialogProps) {
  const openDocument = useOpenDocument();
  useTextAfterwards();
  const image = openDocument.selection.getSnapshot().pmImageContext;
  return (
    <ImagePropertiesDialog
      isOpen
      onClose={onClose}
      onApply={({ alt = null, borderWidth = null, borderColor = null, borderStyle = null }) =>
        changeImage(openDocument, () => ({ alt, borderWidth, borderColor, borderStyle }))
      }
      currentData={{
        alt: image?.alt ?? undefined,
        borderWidth: image?.borderWidth ?? undefined,
        borderColor: image?.borderColor ?? undefined,
        borderStyle: image?.borderStyle ?? undefined,
      }}
    />
  );
}

/** However the dialog closes, the author writes on. */
function useTextAfterwards(): void {
  const { focusActiveEditor } = useOpenDocument();
  useEffect(() => focusActiveEditor, [focusActiveEditor]);
}
