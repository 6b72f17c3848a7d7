/*
 * Shows one version with its name, its details and the three things that can be done with it. It
 * keeps no state: each button passes the whole version to a callback, and the dialog answers with
 * new `isBusy` and `isPublishing` values.
 */
import { ArrowUpToLine, Download, RotateCcw } from "lucide-react";
import { memo, useId } from "react";
import type { BookVersionEntry } from "../../services/records/bookVersionEntry";
import { Button } from "../../ui/Button";
import { IconButton } from "../../ui/IconButton";
import { Tooltip } from "../../ui/Tooltip";
import { describeVersion } from "./describeVersion";

interface VersionRowProps {
  version: BookVersionEntry;
  /**
   * Disables all three buttons of this row; the other rows stay usable.
   */
  isBusy: boolean;
  /** Its form is open. */
  isPublishing: boolean;
  onTogglePublishing: (version: BookVersionEntry) => void;
  onDownload: (version: BookVersionEntry) => void;
  onRestore: (version: BookVersionEntry) => void;
}

/**
 * Memoized because the list can be long. When `busyId` goes from null to "a", only row "a" gets a
 * changed prop and is drawn again. This holds only while the callbacks keep their identity, so
 * pass the hook's functions themselves, not inline arrows.
 */
export const VersionRow = memo(function VersionRow(props: VersionRowProps) {
  const { version, isBusy, isPublishing, ...on } = props;
  // The buttons read the same in every row; pointing them at this heading tells a screen reader
  // which version they act on.
  const nameId = useId();
  return (
    <div className="versions__row">
      <div>
        <h3 id={nameId} className="ui-book">
          {version.label}
        </h3>
        <small>{describeVersion(version)}</small>
      </div>
      <IconButton
        label="Publish this snapshot as a new bookshelf version"
        aria-describedby={nameId}
        aria-expanded={isPublishing}
        disabled={isBusy}
        onClick={() => on.onTogglePublishing(version)}
      >
        <ArrowUpToLine size={16} />
      </IconButton>
      <IconButton
        label="Download this snapshot as .docx"
        aria-describedby={nameId}
        disabled={isBusy}
        onClick={() => on.onDownload(version)}
      >
        <Download size={16} />
      </IconButton>
      <Tooltip content="Restore this snapshot into your draft">
        <Button
          variant="ghost"
          size="small"
          aria-describedby={nameId}
          disabled={isBusy}
          onClick={() => on.onRestore(version)}
        >
          <RotateCcw size={14} aria-hidden="true" /> {isBusy ? "Working…" : "Restore"}
        </Button>
      </Tooltip>
    </div>
  );
});
