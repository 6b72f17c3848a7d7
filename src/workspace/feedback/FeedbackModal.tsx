/*
 * Collects a star rating and a comment and sends them with submitUserFeedback. One `state` value
 * goes from writing to submitting and on to submitted, or back to writing when the request fails,
 * and it decides which of two dialogs is drawn. Rating and comment are kept apart from it, so a
 * failed attempt loses neither.
 */
import { countOf } from "../../model/countOf";
import type { Account } from "../../services/records/userProfile";
import "./FeedbackModal.css";
import { MessageSquareHeart } from "lucide-react";
import { useState } from "react";
import { failureText } from "../../screens/failureText";
import { submitUserFeedback } from "../../services/endpoints/account";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { TextArea } from "../../ui/TextField";

interface FeedbackModalProps extends Account {
  onClose: () => void;
}

const APP = "quillet";
/**
 * Each number becomes a button that shows as pressed up to the rating: with a rating of 3, the
 * stars 1, 2 and 3 are pressed.
 */
const STARS = [1, 2, 3, 4, 5];
const MAX_LENGTH = 2000;

/** Asks how the author gets on with the program. */
export function FeedbackModal({ token, userEmail, onClose }: FeedbackModalProps) {
  // Zero means that no star has been chosen. It is not among STARS, so Submit stays disabled until
  // one is pressed.
  const [rating, setRating] = useState(0);
  const [comment, setComment] = useState("");
  const [state, setState] = useState<"writing" | "submitting" | "submitted">("writing");
  const [error, setError] = useState("");
  // Both what is sent and what enables Submit: a comment of nothing but spaces counts as empty.
  const text = comment.trim();

  const submit = async () => {
    setState("submitting");
    // The message of an earlier attempt goes away while the new one runs.
    setError("");
    try {
      await submitUserFeedback(token, rating, text, APP, userEmail);
      setState("submitted");
    } catch (failure) {
      setError(failureText(failure, "Failed to submit feedback."));
      // Enables Submit again, with the rating and the comment as they were.
      setState("writing");
    }
  };

  // Shared by both dialogs, so title, icon and closing stay the same after sending.
  const dialog = {
    title: "Send feedback",
    icon: <MessageSquareHeart size={20} aria-hidden="true" />,
    onClose,
  };
  if (state === "submitted") {
    return (
      <Dialog
        {...dialog}
        closeLabel={null}
        actions={
          <Button variant="filled" onClick={onClose}>
            Close
          </Button>
        }
      >
        <p role="status">
          <b>Thanks for the feedback!</b>
        </p>
        <p>It helps shape what we build next.</p>
      </Dialog>
    );
  }
  return (
    <Dialog
      {...dialog}
      actions={
        <Button
          variant="filled"
          disabled={state === "submitting" || rating === 0 || text === ""}
          onClick={submit}
        >
          {state === "submitting" ? "Sending…" : "Submit"}
        </Button>
      }
    >
      <p>How are you getting on with Quillet? Found a bug or have a suggestion — tell us.</p>
      <div className="stars">
        {STARS.map((star) => (
          <button
            key={star}
            type="button"
            aria-label={countOf(star, "star")}
            aria-pressed={star <= rating}
            onClick={() => setRating(star)}
          >
            ★
          </button>
        ))}
      </div>
      <TextArea
        aria-label="Comment"
        placeholder="What's working, what's not, recommendations?"
        rows={5}
        maxLength={MAX_LENGTH}
        error={error && <span role="alert">{error}</span>}
        value={comment}
        onChange={({ target }) => setComment(target.value)}
      />
    </Dialog>
  );
}
