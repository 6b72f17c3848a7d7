/*
 * Shows a file as an icon, its name and a line of details, followed by whatever the caller adds,
 * such as a button to remove it.
 */
import { FileText } from "lucide-react";
import type { ReactNode } from "react";

interface ChosenFileProps {
  name: string;
  details: string;
  /** What can be done with it. */
  children?: ReactNode;
}

export const ChosenFile = ({ name, details, children }: ChosenFileProps) => (
  <div className="new-book__file">
    <FileText size={16} aria-hidden="true" />
    <div>
      <p title={name}>{name}</p>
      <small>{details}</small>
    </div>
    {children}
  </div>
);
