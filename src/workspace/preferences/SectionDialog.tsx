import type { ReactNode } from "react";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";

interface SectionDialogProps {
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/** Lies on the preferences, which are there again when it closes. */
export const SectionDialog = ({ title, onClose, children }: SectionDialogProps) => (
  <Dialog
    title={title}
    onClose={onClose}
    actions={
      <Button variant="filled" onClick={onClose}>
        Done
      </Button>
    }
  >
    {children}
  </Dialog>
);
