/*
 * Asks for the title and tags of a file that is already picked, and suggests its name without the
 * extension as the title. onUpload gets no file, as the caller has it. Type and size aren't
 * checked here, so that has to be done before.
 */
import { ChosenFile } from "./ChosenFile";
import { formatFileSize, stripExtension } from "./manuscriptFile";
import { NewBookDialog } from "./NewBookDialog";

interface UploadManuscriptModalProps {
  file: File;
  onClose: () => void;
  onUpload: (title: string, tags: string[]) => void;
}

export const UploadManuscriptModal = ({ file, onClose, onUpload }: UploadManuscriptModalProps) => (
  <NewBookDialog
    heading="Upload Manuscript"
    subtitle="Review the file, give it a title, and pick any tags."
    initialTitle={stripExtension(file.name)}
    confirmLabel="Upload"
    fileFirst
    onClose={onClose}
    onConfirm={onUpload}
  >
    <div className="ui-field">
      <p className="new-book__label">File</p>
      <ChosenFile name={file.name} details={formatFileSize(file.size)} />
      <p className="ui-field__hint">
        Want a different file? Cancel and click <b>Upload</b> on the bookshelf again.
      </p>
    </div>
  </NewBookDialog>
);
