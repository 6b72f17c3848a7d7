/*
 * The common frame for making a book: title, tags, buttons and a place for the file. Title and
 * tags are kept here and go to onConfirm together. The file is the caller's affair, who can hold
 * up confirming with isBlocked. Confirming doesn't close the dialog by itself; that is up to the
 * caller too.
 */
import "./NewBookDialog.css";
import { type ReactNode, useState } from "react";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { TextField } from "../../ui/TextField";
import { TagChoice } from "./TagChoice";

interface NewBookDialogProps {
  heading: string;
  subtitle?: string;
  initialTitle?: string;
  /** What the last button says. */
  confirmLabel: string;
  /** Whether something else than the title stands in the way. */
  isBlocked?: boolean;
  /** The file comes before the title or after it. */
  fileFirst?: boolean;
  onConfirm: (title: string, tags: string[]) => void;
  onClose: () => void;
  /** The file. */
  children: ReactNode;
}

/** Asks for all that makes a book. */
export function NewBookDialog(props: NewBookDialogProps) {
  const { heading, subtitle, initialTitle = "", confirmLabel, isBlocked, fileFirst } = props;
  const { onConfirm, onClose, children } = props;
  // initialTitle only fills the field at first; a later change of it doesn't replace what was
  // typed.
  const [title, setTitle] = useState(initialTitle);
  const [tags, setTags] = useState<string[]>([]);
  // A title of spaces alone counts as none.
  const isReady = title.trim() !== "" && !isBlocked;
  const confirm = () => {
    // Checked here as well, since the dialog's onSubmit arrives without passing the disabled
    // button. The title is handed over trimmed, so " My Novel " becomes "My Novel".
    if (isReady) onConfirm(title.trim(), tags);
  };
  return (
    <Dialog
      title={heading}
      closeLabel={null}
      className="new-book"
      onClose={onClose}
      onSubmit={confirm}
      actions={
        <>
          <Button variant="ghost" onClick={onClose}>
            Cancel
          </Button>
          <Button variant="filled" disabled={!isReady} onClick={confirm}>
            {confirmLabel}
          </Button>
        </>
      }
    >
      {subtitle && <p className="new-book__subtitle">{subtitle}</p>}
      {fileFirst && children}
      <TextField
        label={
          <>
            Book Title <span className="new-book__required">*</span>
          </>
        }
        placeholder="Enter book title"
        required
        autoFocus
        value={title}
        onChange={({ target }) => setTitle(target.value)}
      />
      {!fileFirst && children}
      <TagChoice chosen={tags} onChange={setTags} />
    </Dialog>
  );
}
