/*
 * Joins the dialogs for links, tables and images to the open document: each gets its present
 * values and turns what the author submits into a change of that document. The table and image
 * dialogs are always passed `isOpen`, so the parent opens them by rendering them and closes them
 * by no longer doing so. Their code is imported dynamically, and nothing is shown in their place
 * until it has arrived.
 */
import { Suspense } from "react";
import { lazyPart } from "../../../ui/lazyPart";
import { tableAttrs } from "../../schema/base/nodeAttrs";
import { setTableProperties } from "../../schema/commands";
import { HyperlinkDialog } from "../../ui/dialogs/HyperlinkDialog";
import type { HyperlinkDialogState } from "../../ui/dialogs/useHyperlinkDialog";
import { useOpenDocument } from "../OpenDocument";
import { changeImage } from "./changeImage";
import { applyLink, removeLink } from "./links";
import { runCommand } from "./runCommand";

const TablePropertiesDialog = lazyPart(async () => ({
  default: (await import("../../ui/dialogs/TablePropertiesDialog")).TablePropertiesDialog,
}));
const ImagePropertiesDialog = lazyPart(async () => ({
  default: (await import("../../ui/dialogs/ImagePropertiesDialog")).ImagePropertiesDialog,
}));

interface DialogProps {
  onClose: () => void;
}

/**
 * `state` is spread first so that it cannot replace the handlers below. Submitting and removing
 * both change the document and then close the dialog.
 */
export function LinkDialog({ state, onClose }: DialogProps & { state: HyperlinkDialogState }) {
  const openDocument = useOpenDocument();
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
  // Undefined when the selection is in no table, in which case the dialog gets no current
  // properties. Applying does not call `onClose` here; that is left to the dialog.
  const table = openDocument.selection.getSnapshot().pmTableContext?.table;
  return (
    <Suspense fallback={null}>
      <TablePropertiesDialog
        isOpen
        onClose={onClose}
        onApply={(properties) => runCommand(openDocument, setTableProperties(properties))}
        currentProps={table && tableAttrs(table)}
      />
    </Suspense>
  );
}

export function ImageDialog({ onClose }: DialogProps) {
  const openDocument = useOpenDocument();
  // Missing values are null in the image but undefined in the dialog, so they are converted both
  // ways. A field that the dialog leaves out comes back as null and clears the attribute: with
  // only `alt` given, all three border attributes become null.
  const image = openDocument.selection.getSnapshot().pmImageContext;
  return (
    <Suspense fallback={null}>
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
    </Suspense>
  );
}
