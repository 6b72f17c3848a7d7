import { useLayoutEffect, useRef, useState } from "react";
import { finishBeforeClosing } from "../notebook/openNotebooks";

interface FieldBoxProps {
  id: string;
  text: string;
  placeholder: string;
  /** Told the whole text once the author has left the box, the panel or the window. */
  onChange: (text: string) => void;
}

export function FieldBox({ id, text, placeholder, onChange }: FieldBoxProps) {
  /** Null while nothing has been typed. */
  const [draft, setDraft] = useState<string | null>(null);
  const newest = useRef({ draft, text, onChange });
  newest.current = { draft, text, onChange };

  const commit = useRef(() => {
    const { draft, text, onChange } = newest.current;
    if (draft !== null && draft !== text) onChange(draft);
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
      value={draft ?? text}
      onChange={({ target }) => setDraft(target.value)}
      onBlur={() => afterPress(commit)}
    />
  );
}

/** The page grows by a line of history: what the author is pressing must not move away before the click. */
function afterPress(act: () => void) {
  if (!document.querySelector(":active")) act();
  else window.addEventListener("pointerup", () => setTimeout(act), { once: true });
}
