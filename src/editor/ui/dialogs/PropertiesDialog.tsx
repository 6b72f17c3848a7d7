import "./PropertiesDialog.css";
import type { ReactNode } from "react";
import { Button } from "../../../ui/Button";
import { Dialog } from "../../../ui/Dialog";

/** What every dialog for properties is told. */
export interface PropertiesDialogProps<Properties> {
  isOpen: boolean;
  onClose: () => void;
  onApply: (properties: Properties) => void;
}

interface FrameProps {
  title: string;
  /** The accessible name. */
  label: string;
  onClose: () => void;
  /** Hands the properties back; the dialog closes afterwards. */
  onApply: () => void;
  children: ReactNode;
}

/** Changes nothing until the author applies what stands in it. */
export function PropertiesDialog({ title, label, onClose, onApply, children }: FrameProps) {
  const apply = () => {
    onApply();
    onClose();
  };
  return (
    <Dialog
      title={title}
      aria-label={label}
      aria-labelledby={undefined}
      className="docx-properties-dialog"
      closeLabel={null}
      onClose={onClose}
      onSubmit={apply}
      actions={
        <>
          <Button variant="ghost" onClick={onClose}>
            Cancel
          </Button>
          <Button variant="filled" onClick={apply}>
            Apply
          </Button>
        </>
      }
    >
      {children}
    </Dialog>
  );
}

interface PropertiesSectionProps {
  title?: string;
  columns?: number;
  children: ReactNode;
}

/** Fields that belong together. */
export const PropertiesSection = ({ title, columns = 2, children }: PropertiesSectionProps) => (
  <fieldset
    className="docx-properties-section"
    style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
  >
    {title && <legend className="ui-caps">{title}</legend>}
    {children}
  </fieldset>
);
