/*
 * Lets the author pick a manuscript or take the choice back. File and error belong to the parent,
 * and each choice goes to it through onChoose, with null for none. An accepted file replaces the
 * input, while a refused one leaves it in place, with the error and a button to remove the choice.
 */
import { useRef } from "react";
import { DOCX_MIME } from "../../services/docxFile";
import { Button } from "../../ui/Button";
import { Field } from "../../ui/Field";
import { ChosenFile } from "./ChosenFile";
import { ALLOWED_EXTENSIONS, formatFileSize, MAX_FILE_SIZE, TXT_MIME } from "./manuscriptFile";

interface FileChoiceProps {
  file: File | null;
  error: string | null;
  onChoose: (file: File | null) => void;
}

/**
 * Looked up by the type that the file itself reports; with another type only the size is shown.
 */
const TYPE_NAMES = new Map([
  [DOCX_MIME, " · Word"],
  [TXT_MIME, " · Plain text"],
]);

/** The manuscript of a new book, from the author's disk. */
export function FileChoice({ file, error, onChoose }: FileChoiceProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const remove = () => {
    // After a refusal the input still holds the file, and choosing the same one again would cause
    // no change event unless it is emptied. With an accepted file the input isn't rendered and
    // there is nothing to empty.
    if (chooser.current) chooser.current.value = "";
    onChoose(null);
  };
  const removeButton = (
    <Button variant="ghost" size="small" aria-label="Remove selected file" onClick={remove}>
      Remove
    </Button>
  );
  return (
    <Field
      label={
        <>
          Manuscript{" "}
          <span className="new-book__optional">
            (optional — .docx or .txt, up to {formatFileSize(MAX_FILE_SIZE)})
          </span>
        </>
      }
      error={error}
    >
      {(control) =>
        file ? (
          <ChosenFile
            name={file.name}
            details={formatFileSize(file.size) + (TYPE_NAMES.get(file.type) ?? "")}
          >
            {removeButton}
          </ChosenFile>
        ) : (
          <div className="new-book__chooser">
            <input
              {...control}
              ref={chooser}
              type="file"
              className="ui-input"
              accept={[...ALLOWED_EXTENSIONS, DOCX_MIME, TXT_MIME].join(",")}
              onChange={({ target }) => onChoose(target.files?.[0] ?? null)}
            />
            {error && removeButton}
          </div>
        )
      }
    </Field>
  );
}
