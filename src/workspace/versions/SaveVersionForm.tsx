/*
 * Holds the typed name until a save has succeeded; the saving itself is left to `onSave`.
 */
import { Save } from "lucide-react";
import { type FormEvent, useState } from "react";
import { Button } from "../../ui/Button";
import { TextField } from "../../ui/TextField";

/**
 * Shared with PublishForm, so that both ways of naming a version have the same limit.
 */
export const MAX_NAME_LENGTH = 120;

interface SaveVersionFormProps {
  isSaving: boolean;
  /** Answers whether it was saved. */
  onSave: (label: string) => Promise<boolean>;
}

/** Saves the text on the screen, under a name if the author gives one. */
export function SaveVersionForm({ isSaving, onSave }: SaveVersionFormProps) {
  const [label, setLabel] = useState("");
  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault();
    // `isSaving` is tested first, so a second submit never calls `onSave`. On false the name stays
    // in the field for another try.
    if (!isSaving && (await onSave(label))) setLabel("");
  };
  return (
    <form onSubmit={handleSubmit}>
      <TextField
        aria-label="Version name"
        placeholder="Version name (optional)"
        maxLength={MAX_NAME_LENGTH}
        value={label}
        onChange={({ target }) => setLabel(target.value)}
      />
      <Button type="submit" variant="filled" disabled={isSaving}>
        <Save size={16} aria-hidden="true" /> {isSaving ? "Saving…" : "Save version"}
      </Button>
    </form>
  );
}
