/*
 * Shows the reply field of a thread and, while that thread is being answered, its buttons. One
 * draft is shared by all threads and held by the caller; the field is open when the draft names
 * its parentId and read-only otherwise. Focusing a closed field starts an empty draft for it,
 * which replaces one begun elsewhere, and a null draft closes it.
 */
import type { KeyboardEvent } from "react";
import { Button } from "../../../../ui/Button";
import { TextField } from "../../../../ui/TextField";
import { takeFocus } from "./takeFocus";

/** The one reply that can be written at a time; it outlives its card, which goes with the page. */
export interface ReplyDraft {
  readonly parentId: number;
  readonly text: string;
}

interface ReplySectionProps {
  parentId: number;
  draft: ReplyDraft | null;
  onDraftChange: (draft: ReplyDraft | null) => void;
  onSubmit: ((parentId: number, text: string) => void) | undefined;
}

export function ReplySection({ parentId, draft, onDraftChange, onSubmit }: ReplySectionProps) {
  // Without a draft the left side is undefined, which equals no id, so the field is closed.
  const isOpen = draft?.parentId === parentId;
  const text = isOpen ? draft.text : "";
  // Closes the field in either case: Enter on a blank reply sends nothing and acts like
  // cancelling.
  const submit = () => {
    if (text.trim()) onSubmit?.(parentId, text.trim());
    onDraftChange(null);
  };
  const handleKey = (event: KeyboardEvent) => {
    if (!isOpen || event.nativeEvent.isComposing) return;
    if (event.key === "Enter") {
      event.preventDefault();
      submit();
    } else if (event.key === "Escape") onDraftChange(null);
  };
  return (
    <div className="docx-reply-section">
      <TextField
        aria-label="Reply"
        placeholder="Reply or add others with @"
        value={text}
        readOnly={!isOpen}
        ref={isOpen ? takeFocus : undefined}
        onFocus={() => isOpen || onDraftChange({ parentId, text: "" })}
        onChange={({ target }) => onDraftChange({ parentId, text: target.value })}
        onKeyDown={handleKey}
      />
      {isOpen && (
        <div className="docx-card-actions">
          <Button variant="ghost" size="small" onClick={() => onDraftChange(null)}>
            Cancel
          </Button>
          <Button variant="filled" size="small" disabled={!text.trim()} onClick={submit}>
            Reply
          </Button>
        </div>
      )}
    </div>
  );
}
