import "./VersionHistoryModal.css";
import { History, Save } from "lucide-react";
import type { FormEvent } from "react";
import { BusyOverlay } from "../../screens/BusyOverlay";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Notice } from "../../ui/Notice";
import { RuledPaper } from "../../ui/RuledPaper";
import { TextField } from "../../ui/TextField";
import { PublishForm } from "./PublishForm";
import { useVersionHistory, type VersionHistoryOptions } from "./useVersionHistory";
import { VersionRow } from "./VersionRow";

interface VersionHistoryModalProps extends VersionHistoryOptions {
  onClose: () => void;
}

const MAX_NAME_LENGTH = 120;
const TAKES_SECONDS = "Converting and extracting the manuscript — takes a few seconds.";

/** Saves the book as a new version on the service, and brings back older ones. */
export function VersionHistoryModal({ onClose, ...options }: VersionHistoryModalProps) {
  const history = useVersionHistory(options);
  const { versions, error, busyId, isSaving, publishing } = history;
  const isPublishing = publishing !== null && publishing.id === busyId;
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault();
    if (!isSaving) history.saveVersion();
  };
  return (
    <Dialog
      title="Version History"
      icon={<History size={20} aria-hidden="true" />}
      className="versions"
      onClose={onClose}
    >
      <form onSubmit={handleSubmit}>
        <TextField
          aria-label="Version name"
          placeholder="Version name (optional)"
          maxLength={MAX_NAME_LENGTH}
          value={history.label}
          onChange={({ target }) => history.setLabel(target.value)}
        />
        <Button type="submit" variant="filled" disabled={isSaving}>
          <Save size={16} aria-hidden="true" /> {isSaving ? "Saving…" : "Save version"}
        </Button>
      </form>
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
                  isPublishing={version.id === publishing?.id}
                  onTogglePublishing={() => history.togglePublishing(version)}
                  onDownload={() => history.download(version)}
                  onRestore={() => history.restore(version)}
                />
                {version.id === publishing?.id && (
                  <PublishForm
                    {...publishing}
                    maxNameLength={MAX_NAME_LENGTH}
                    isBusy={isPublishing}
                    onChange={(changes) => history.changePublishing({ ...publishing, ...changes })}
                    onCancel={() => history.togglePublishing(version)}
                    onSubmit={() => history.publish(version, publishing)}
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
