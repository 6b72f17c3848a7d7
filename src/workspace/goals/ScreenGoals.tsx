/*
 * Takes id and title from the open book's state and the account from the session for the goals
 * dialog.
 */
import { type ScreenDialogProps, useOpenBookState } from "../editing/screenParts";
import { GoalsModal } from "./GoalsModal";

export function ScreenGoals({ openBook, session, onClose }: ScreenDialogProps) {
  const { id, title } = useOpenBookState(openBook).book;
  const { token, userEmail } = session;
  return <GoalsModal bookId={id} bookTitle={title} {...{ token, userEmail, onClose }} />;
}
