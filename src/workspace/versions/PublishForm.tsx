/*
 * Collects a name and notes for an older version and hands both over on submit, as typed. The
 * publishing, its busy state and its errors belong to the history hook; that closes the form only
 * on success, so after a failure the typed text is still there.
 */
import { ArrowUpToLine } from "lucide-react";
import { type FormEvent, useEffect, useRef, useState } from "react";
import { Button } from "../../ui/Button";
import { TextArea, TextField } from "../../ui/TextField";
import { MAX_NAME_LENGTH } from "./SaveVersionForm";
import type { VersionNotes } from "./useVersionHistory";

interface PublishFormProps {
  /** What the text is called until now. */
  label: string;
  isBusy: boolean;
  onCancel: () => void;
  onSubmit: (form: VersionNotes) => void;
}

/** Names an older text that becomes a new version. */
export function PublishForm({ isBusy, ...props }: PublishFormProps) {
  // Seeds the field once, on mounting; a later change of the prop doesn't overwrite what is being
  // typed.
  const [label, setLabel] = useState(props.label);
  const [notes, setNotes] = useState("");
  const form = useRef<HTMLFormElement>(null);
  // Runs once, since the form is mounted anew each time it opens. "nearest" scrolls no further
  // than needed.
  useEffect(() => {
    form.current?.scrollIntoView({ block: "nearest" });
    form.current?.querySelector("input")?.focus();
  }, []);
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault();
    // Blank names pass: `publish` trims "  " to "" and falls back on the version's old label.
    if (!isBusy) props.onSubmit({ label, notes });
  };
  return (
    <form ref={form} className="versions__form" onSubmit={handleSubmit}>
      <p>
        Publish this snapshot as a new version in this book's series on the bookshelf — takes a few
        seconds while the manuscript is processed; nothing is overwritten.
      </p>
      <TextField
        aria-label="Version name"
        placeholder="Version name (e.g. Beta Reader Draft)"
        maxLength={MAX_NAME_LENGTH}
        value={label}
        onChange={({ target }) => setLabel(target.value)}
      />
      <TextArea
        aria-label="Notes"
        placeholder="Notes for this version (optional)"
        rows={2}
        value={notes}
        onChange={({ target }) => setNotes(target.value)}
      />
      <div>
        <Button variant="ghost" onClick={props.onCancel}>
          Cancel
        </Button>
        <Button type="submit" disabled={isBusy}>
          <ArrowUpToLine size={16} aria-hidden="true" />{" "}
          {isBusy ? "Publishing…" : "Publish version"}
        </Button>
      </div>
    </form>
  );
}
