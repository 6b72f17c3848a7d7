import { type KeyboardEvent, useState } from "react";
import { Button } from "../../../../ui/Button";
import { TextArea } from "../../../../ui/TextField";
import { takeFocus } from "./takeFocus";

interface NewCommentBoxProps {
  /** What it begins with. */
  begun: string | undefined;
  onChange: ((text: string) => void) | undefined;
  onSubmit: ((text: string) => void) | undefined;
  onCancel: (() => void) | undefined;
}

/** Enter is for sending: a line break takes Shift. */
export function NewCommentBox({ begun = "", onChange, onSubmit, onCancel }: NewCommentBoxProps) {
  const [text, setText] = useState(begun);
  // One that comes back with its book leaves the keyboard to the text.
  const [isNew] = useState(begun === "");
  const submit = () => {
    if (!text.trim()) return;
    setText("");
    onSubmit?.(text.trim());
  };
  const cancel = () => {
    setText("");
    onCancel?.();
  };
  const handleKey = (event: KeyboardEvent) => {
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
        onChange={({ target }) => {
          setText(target.value);
          onChange?.(target.value);
        }}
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
