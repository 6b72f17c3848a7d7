import type { ReactNode } from "react";

interface FileButtonProps {
  onFile: (file: File) => void;
  children: ReactNode;
}

/** Lets the author choose a DOCX. */
export const FileButton = ({ onFile, children }: FileButtonProps) => (
  <label className="ui-button ui-button--framed ui-button--small">
    {children}
    <input
      type="file"
      accept=".docx"
      onChange={({ target }) => {
        const file = target.files?.[0];
        if (file) onFile(file);
        target.value = ""; // so that the same file can be chosen again
      }}
    />
  </label>
);
