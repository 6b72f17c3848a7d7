/*
 * Holds the text that is being written and hands it on trimmed. Enter and the button both end in
 * send, which empties the box and calls onSend, so the conditions for sending stand in one place.
 */
import { useEffect, useRef, useState } from "react";
import { Button } from "../../../ui/Button";

interface MessageBoxProps {
  /** Whom the thread is about. */
  subject: string | undefined;
  isRunning: boolean;
  canSend: boolean;
  onSend: (content: string) => void;
}

export function MessageBox({ subject, isRunning, canSend, onSend }: MessageBoxProps) {
  const [text, setText] = useState("");
  const box = useRef<HTMLTextAreaElement>(null);
  const content = text.trim();
  const send = () => {
    // Enter does not pass the button's disabled check, and the button does not look at canSend, so
    // both are checked here.
    if (!content || !canSend || isRunning) return;
    // content was taken before, so emptying the box does not change what is sent.
    setText("");
    onSend(content);
  };
  useEffect(() => {
    // A box that was switched off has lost the focus, unless the author has gone elsewhere.
    if (!isRunning && document.activeElement === document.body) box.current?.focus();
  }, [isRunning]);
  return (
    <div className="codex-message-box">
      <textarea
        ref={box}
        rows={2}
        className="ui-input ui-input--area"
        aria-label="Message"
        placeholder={`Ask a What-If about ${subject ?? "this book"}…`}
        value={text}
        disabled={isRunning}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={(event) => {
          // Shift+Enter stays a line break, and an Enter during composition, as in Japanese input,
          // only confirms the characters.
          if (event.key !== "Enter" || event.shiftKey || event.nativeEvent.isComposing) return;
          // Otherwise the browser would also put a line break into the box.
          event.preventDefault();
          send();
        }}
      />
      <div>
        <small>Enter to send · 1 token/turn</small>
        <Button variant="filled" size="small" disabled={!content || isRunning} onClick={send}>
          Send ⏎
        </Button>
      </div>
    </div>
  );
}
