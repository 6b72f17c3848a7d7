/*
 * Lets the user write a new comment and send or cancel it, by button or by key. The text lives
 * with the caller: each keystroke goes out through onChange and comes back as `text`, and both
 * ways of finishing empty it.
 */
import { type KeyboardEvent, useState } from "react";
import { Button } from "../../../../ui/Button";
import { TextArea } from "../../../../ui/TextField";
import { takeFocus } from "./takeFocus";

interface NewCommentBoxProps {
  text: string;
  onChange: (text: string) => void;
  onSubmit: ((text: string) => void) | undefined;
  onCancel: (() => void) | undefined;
}

/** Enter is for sending: a line break takes Shift. */
export function NewCommentBox({ text, onChange, onSubmit, onCancel }: NewCommentBoxProps) {
  // One that comes back with its book leaves the keyboard to the text.
  const [isNew] = useState(text === "");
  // Text of nothing but spaces is not sent, and the box stays as it is. Clearing the draft first
  // loses nothing, because `text` keeps its value from this render.
  const submit = () => {
    if (!text.trim()) return;
    onChange("");
    onSubmit?.(text.trim());
  };
  const cancel = () => {
    onChange("");
    onCancel?.();
  };
  const handleKey = (event: KeyboardEvent) => {
    // During composition, as with an input method for Japanese, Enter and Escape belong to the
    // candidate being chosen.
    if (event.nativeEvent.isComposing) return;
    if (event.key === "Escape") cancel();
    if (event.key !== "Enter" || event.shiftKey) return;
    event.preventDefault();
    submit();
  };
  return (
    <>
      <TextArea
        aria-label="New comment"
        placeholder="Add a comment..."
        value={text}
        ref={isNew ? takeFocus : undefined}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={handleKey}
      />
      <div className="docx-card-actions">
        <Button variant="ghost" size="small" onClick={cancel}>
          Cancel
        </Button>
        <Button variant="filled" size="small" disabled={!text.trim()} onClick={submit}>
          Comment
        </Button>
      </div>
    </>
  );
}
