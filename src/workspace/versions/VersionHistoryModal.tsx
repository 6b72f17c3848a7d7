/*
 * Draws the version dialog from the state that `useVersionHistory` keeps: the save form on top,
 * then messages, then the list. A row's actions go back to the hook with their version, and the
 * changed state decides which row is busy and which one has its publish form below it. One
 * `publishingId` serves the whole list, so at most one such form is open.
 */
import "./VersionHistoryModal.css";
import { History } from "lucide-react";
import { BusyOverlay } from "../../screens/BusyOverlay";
import { Dialog } from "../../ui/Dialog";
import { Notice } from "../../ui/Notice";
import { RuledPaper } from "../../ui/RuledPaper";
import { PublishForm } from "./PublishForm";
import { SaveVersionForm } from "./SaveVersionForm";
import { useVersionHistory, type VersionHistoryOptions } from "./useVersionHistory";
import { VersionRow } from "./VersionRow";

interface VersionHistoryModalProps extends VersionHistoryOptions {
  /**
   * Kept out of the hook's options. Under ScreenVersions this also brings a restored text into the
   * editor, and waits for a restore that is still under way.
   */
  onClose: () => void;
}

/**
 * Shown below the overlay's message for saving and publishing alike.
 */
const TAKES_SECONDS = "Converting and extracting the manuscript — takes a few seconds.";

/** Saves the book as a new version on the service, and brings back older ones. */
export function VersionHistoryModal({ onClose, ...options }: VersionHistoryModalProps) {
  const history = useVersionHistory(options);
  // `versions` is null until a first answer arrives, while an empty array means that the book has
  // none. If the first load fails it stays null, and `error` takes the place of the loading line.
  const { versions, error, busyId, isSaving, publishingId } = history;
  // Both ids are null while nothing is open or running, and null === null would put the overlay
  // over an idle dialog; hence the first test.
  const isPublishing = publishingId !== null && publishingId === busyId;
  return (
    <Dialog
      title="Version History"
      icon={<History size={20} aria-hidden="true" />}
      className="versions"
      onClose={onClose}
    >
      <SaveVersionForm isSaving={isSaving} onSave={history.saveVersion} />
      {history.isRestored && (
        <Notice type="success">
          Restored to your draft — close this dialog to see the restored content. Your published
          version is untouched.
        </Notice>
      )}
      {history.promotedMsg && <Notice type="success">{history.promotedMsg}</Notice>}
      {error && <Notice type="error">{error}</Notice>}
      <div className="versions__list">
        {versions === null && !error && <RuledPaper isLoading>Loading history…</RuledPaper>}
        {versions?.length === 0 && (
          <RuledPaper>
            No versions or checkpoints yet. Save a version above — checkpoints are also created
            automatically before each manuscript update.
          </RuledPaper>
        )}
        {versions && versions.length > 0 && (
          <ul>
            {versions.map((version) => (
              <li key={version.id}>
                <VersionRow
                  version={version}
                  isBusy={version.id === busyId}
                  isPublishing={version.id === publishingId}
                  onTogglePublishing={history.togglePublishing}
                  onDownload={history.download}
                  onRestore={history.restore}
                />
                {version.id === publishingId && (
                  <PublishForm
                    label={version.label ?? ""}
                    isBusy={isPublishing}
                    onCancel={() => history.togglePublishing(version)}
                    onSubmit={(form) => history.publish(version, form)}
                  />
                )}
              </li>
            ))}
          </ul>
        )}
      </div>
      {(isSaving || isPublishing) && (
        <BusyOverlay
          message={isSaving ? "Saving version…" : "Publishing version…"}
          subtext={TAKES_SECONDS}
          onLeave={onClose}
        />
      )}
    </Dialog>
  );
}
