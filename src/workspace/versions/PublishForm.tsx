import { ArrowUpToLine } from "lucide-react";
import { type FormEvent, useEffect, useRef } from "react";
import { Button } from "../../ui/Button";
import { TextArea, TextField } from "../../ui/TextField";

interface PublishFormProps {
  label: string;
  notes: string;
  maxNameLength: number;
  isBusy: boolean;
  onChange: (changes: { label?: string; notes?: string }) => void;
  onCancel: () => void;
  onSubmit: () => void;
}

/** Names an older text that becomes a new version. */
export function PublishForm({ label, notes, maxNameLength, isBusy, ...on }: PublishFormProps) {
  const form = useRef<HTMLFormElement>(null);
  useEffect(() => {
    const opener = document.activeElement;
    form.current?.querySelector("input")?.focus();
    return () => {
      if (opener instanceof HTMLElement) opener.focus();
    };
  }, []);
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault();
    if (!isBusy) on.onSubmit();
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
        maxLength={maxNameLength}
        value={label}
        onChange={({ target }) => on.onChange({ label: target.value })}
      />
      <TextArea
        aria-label="Notes"
        placeholder="Notes for this version (optional)"
        rows={2}
        value={notes}
        onChange={({ target }) => on.onChange({ notes: target.value })}
      />
      <div>
        <Button variant="ghost" onClick={on.onCancel}>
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
