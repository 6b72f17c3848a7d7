import "./PanelHeader.css";
import { X } from "lucide-react";
import type { ReactNode } from "react";
import { IconButton } from "./IconButton";

interface PanelHeaderProps {
  title: string;
  /** Before the title, 16 px. */
  icon?: ReactNode;
  closeLabel: string;
  onClose: () => void;
  /** Behind the title. The first element takes the room that the others leave. */
  children: ReactNode;
}

/** The head of a panel beside the pages. */
export const PanelHeader = ({ title, icon, closeLabel, onClose, children }: PanelHeaderProps) => (
  <header className="ui-panel-header">
    {icon}
    <h2>{title}</h2>
    {children}
    <IconButton label={closeLabel} onClick={onClose}>
      <X size={16} />
    </IconButton>
  </header>
);
