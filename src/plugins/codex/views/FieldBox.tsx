import { useLayoutEffect, useRef, useState } from "react";
import { finishBeforeClosing } from "../notebook/openNotebooks";

/** While the author types, what he has written is brought to safety this often. */
const HAND_ON_MS = 1000;

interface FieldBoxProps {
  id: string;
  text: string;
  placeholder: string;
  /**
   * Told the whole text again and again while the author writes, and once he has left the box, the panel or
   * the window. `begunAt` is when he began, in milliseconds since 1970.
   */
  onChange: (text: string, begunAt: number) => void;
}

interface Draft {
  text: string;
  begunAt: number;
}

export function FieldBox({ id, text, placeholder, onChange }: FieldBoxProps) {
  /** Null while nothing has been typed. */
  const [draft, setDraft] = useState<Draft | null>(null);
  const newest = useRef({ draft, text, onChange });
  newest.current = { draft, text, onChange };
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const handOn = useRef(() => {
    const { draft, text, onChange } = newest.current;
    clearTimeout(timer.current);
    timer.current = undefined;
    if (draft && draft.text !== text) onChange(draft.text, draft.begunAt);
  }).current;
  const commit = useRef(() => {
    handOn();
    newest.current.draft = null;
    setDraft(null);
  }).current;
  // Before the panel sends its last notes, when both go.
  useLayoutEffect(() => {
    const forget = finishBeforeClosing(commit);
    return () => {
      forget();
      commit();
    };
  }, [commit]);

  return (
    <textarea
      id={id}
      rows={1}
      className="ui-input ui-input--area"
      placeholder={placeholder}
      value={draft?.text ?? text}
      onChange={({ target }) => {
        setDraft({ text: target.value, begunAt: draft?.begunAt ?? Date.now() });
        timer.current ??= setTimeout(() => afterPress(handOn), HAND_ON_MS);
      }}
      onBlur={() => afterPress(commit)}
    />
  );
}

/** The page grows by a line of history: what the author is pressing must not move away before the click. */
function afterPress(act: () => void) {
  if (!document.querySelector(":active")) act();
  else window.addEventListener("pointerup", () => setTimeout(act), { once: true });
}
