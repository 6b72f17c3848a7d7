/*
 * Fits the feedback dialog to a screen's dialog props, taking the account from the session.
 */
import type { ScreenDialogProps } from "../editing/screenParts";
import { FeedbackModal } from "./FeedbackModal";

export const ScreenFeedback = ({ session, onClose }: ScreenDialogProps) => (
  <FeedbackModal token={session.token} userEmail={session.userEmail} onClose={onClose} />
);
