/*
 * Shows the goals manager in a dialog. It is given a list of one book, the open one, and the same
 * id as default for a new goal.
 */
import "./GoalsModal.css";
import { Target } from "lucide-react";
import { GoalsManager } from "../../screens/dashboard/GoalsManager";
import type { Account } from "../../services/records/userProfile";
import { Dialog } from "../../ui/Dialog";

interface GoalsModalProps extends Account {
  /** The open book, for which a new goal is unless the author says otherwise. */
  bookId: string;
  /**
   * Without a title the book is still listed, by its id and an undefined title.
   */
  bookTitle?: string;
  onClose: () => void;
}

export const GoalsModal = ({ bookId, bookTitle, token, userEmail, onClose }: GoalsModalProps) => (
  <Dialog
    title="Goals & plans"
    icon={<Target size={20} aria-hidden="true" />}
    className="goals-dialog"
    onClose={onClose}
  >
    <GoalsManager
      token={token}
      userEmail={userEmail}
      books={[{ id: bookId, title: bookTitle }]}
      defaultBookId={bookId}
    />
  </Dialog>
);
