/*
 * Chooses between two sets of buttons by whether the book has a path on the service, and puts the
 * children between them. The same onSaveFile serves as export in one case and as save in the
 * other, while onOpenVersions is used only for a book on the service. All buttons are disabled
 * while a save runs.
 */
import type { ReactNode } from "react";
import type { BookRecord } from "../../../services/records/bookRecord";
import { Button } from "../../../ui/Button";
import { SteadyText } from "../../../ui/SteadyText";
import { describeShortcut } from "../../../ui/shortcuts";
import { EDITING_KEYS } from "../editingKeys";

interface SaveButtonsProps {
  book: BookRecord;
  /**
   * Matters only to a book that is not on the service: its Save button rests while there is
   * nothing new. Export and versions stay available without changes.
   */
  isDirty: boolean;
  isSaving: boolean;
  /** What stands between them. */
  children: ReactNode;
  onSaveFile: () => void;
  onOpenVersions: () => void;
}

/** A book on the service is saved as a version, and exported to a file; any other is saved to one. */
export function SaveButtons({ book, isDirty, isSaving, children, ...on }: SaveButtonsProps) {
  // An empty path counts as none, just like a missing one.
  const isOnService = Boolean(book.gcsPath);
  return (
    <>
      {isOnService && (
        <Button
          variant="ghost"
          size="small"
          className="top-bar__export"
          title="Export a local .docx copy"
          disabled={isSaving}
          onClick={on.onSaveFile}
        >
          <SteadyText longest="Exporting…">{isSaving ? "Exporting…" : "Export"}</SteadyText>
        </Button>
      )}
      {children}
      {isOnService ? (
        <Button
          size="small"
          title="Save — publish a new version, or restore a checkpoint"
          disabled={isSaving}
          onClick={on.onOpenVersions}
        >
          Save
        </Button>
      ) : (
        <Button
          size="small"
          title={
            isDirty
              ? `Save to local file (${describeShortcut(EDITING_KEYS.save)})`
              : "No unsaved changes"
          }
          disabled={!isDirty || isSaving}
          onClick={on.onSaveFile}
        >
          <SteadyText longest="Saving…">{isSaving ? "Saving…" : "Save"}</SteadyText>
        </Button>
      )}
    </>
  );
}
