/*
 * Asks for the title, the tags and, if wanted, the manuscript of a new book. Title and tags live
 * in NewBookDialog; the file and its error live here, and the file joins the others on confirming.
 */
import { useState } from "react";
import { FileChoice } from "./FileChoice";
import { getFileError } from "./manuscriptFile";
import { NewBookDialog } from "./NewBookDialog";

interface CreateBookModalProps {
  onClose: () => void;
  /** Without a file the book begins with a blank page. */
  onCreate: (title: string, tags: string[], file: File | null) => void;
}

export function CreateBookModal({ onClose, onCreate }: CreateBookModalProps) {
  const [file, setFile] = useState<File | null>(null);
  const [error, setError] = useState<string | null>(null);

  // A refused file isn't kept, but its error blocks creating until another file is chosen or the
  // choice is removed. Null clears both.
  const choose = (chosen: File | null) => {
    const fault = chosen && getFileError(chosen);
    setError(fault);
    setFile(fault ? null : chosen);
  };
  return (
    <NewBookDialog
      heading="Create New Book"
      confirmLabel="Create"
      isBlocked={error !== null}
      onClose={onClose}
      onConfirm={(title, tags) => onCreate(title, tags, file)}
    >
      <FileChoice file={file} error={error} onChoose={choose} />
    </NewBookDialog>
  );
}
