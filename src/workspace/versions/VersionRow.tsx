import { ArrowUpToLine, Download, RotateCcw } from "lucide-react";
import { useId } from "react";
import type { BookVersionEntry } from "../../services/records/bookVersionEntry";
import { Button } from "../../ui/Button";
import { IconButton } from "../../ui/IconButton";
import { Tooltip } from "../../ui/Tooltip";
import { describeVersion } from "./describeVersion";

interface VersionRowProps {
  version: BookVersionEntry;
  isBusy: boolean;
  /** Its form is open. */
  isPublishing: boolean;
  onTogglePublishing: () => void;
  onDownload: () => void;
  onRestore: () => void;
}

export function VersionRow({ version, isBusy, isPublishing, ...on }: VersionRowProps) {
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
        onClick={on.onTogglePublishing}
      >
        <ArrowUpToLine size={16} />
      </IconButton>
      <IconButton
        label="Download this snapshot as .docx"
        aria-describedby={nameId}
        disabled={isBusy}
        onClick={on.onDownload}
      >
        <Download size={16} />
      </IconButton>
      <Tooltip content="Restore this snapshot into your draft">
        <Button
          variant="ghost"
          size="small"
          aria-describedby={nameId}
          disabled={isBusy}
          onClick={on.onRestore}
        >
          <RotateCcw size={14} aria-hidden="true" /> {isBusy ? "Working…" : "Restore"}
        </Button>
      </Tooltip>
    </div>
  );
}
