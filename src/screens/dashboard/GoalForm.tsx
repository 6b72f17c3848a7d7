/*
 * Collects one new goal: a due date, what to do and an optional book. The entries live in local
 * state until submitting hands them to onAdd, whose answer decides whether the form is emptied for
 * the next goal or left as typed for another try.
 */
import { type FormEvent, useState } from "react";
import type { NewGoal } from "../../services/records/goal";
import { Button } from "../../ui/Button";
import { SelectField } from "../../ui/select/SelectField";
import { TextField } from "../../ui/TextField";
import type { LinkedBook } from "./GoalsManager";

interface GoalFormProps {
  books: readonly LinkedBook[];
  defaultBookId: string;
  /** Answers whether it worked. */
  onAdd: (goal: NewGoal) => Promise<boolean>;
}

export function GoalForm({ books, defaultBookId, onAdd }: GoalFormProps) {
  const [dueDate, setDueDate] = useState("");
  const [action, setAction] = useState("");
  // Read when the form appears; a later change of the prop shows only after the next goal was
  // added.
  const [bookId, setBookId] = useState(defaultBookId);
  const [isSaving, setIsSaving] = useState(false);
  // Saving counts as not ready, so a second submit is dropped while the first is still running.
  const isReady = action.trim() !== "" && dueDate !== "" && !isSaving;

  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault();
    if (!isReady) return;
    setIsSaving(true);
    // The select deals in strings, so "" stands for no book and becomes null here.
    if (await onAdd({ action: action.trim(), dueDate, bookId: bookId || null })) {
      setDueDate("");
      setAction("");
      setBookId(defaultBookId);
    }
    // onAdd has to answer false rather than reject, since this line enables the button again.
    setIsSaving(false);
  };
  return (
    <form onSubmit={handleSubmit}>
      <TextField
        type="date"
        aria-label="Due date"
        required
        value={dueDate}
        onChange={({ target }) => setDueDate(target.value)}
      />
      <TextField
        aria-label="Goal"
        placeholder="e.g. Complete book X"
        required
        value={action}
        onChange={({ target }) => setAction(target.value)}
      />
      <SelectField
        aria-label="Book"
        options={[
          { value: "", label: "No book" },
          ...books.map(({ id, title }) => ({ value: id, label: title })),
        ]}
        value={bookId}
        onChange={setBookId}
      />
      <Button type="submit" disabled={!isReady}>
        {isSaving ? "Adding…" : "Add goal"}
      </Button>
    </form>
  );
}
