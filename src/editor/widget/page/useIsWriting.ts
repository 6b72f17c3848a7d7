import { useEffect, useState } from "react";
import type { OpenDocument } from "../OpenDocument";

/** Whether the author types: from the first letter until the pointer moves. */
export function useIsWriting(openDocument: OpenDocument): boolean {
  const [isWriting, setIsWriting] = useState(false);
  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    const handleKey = ({ key, ctrlKey, metaKey }: KeyboardEvent) => {
      const isLetter = [...key].length === 1 && !ctrlKey && !metaKey;
      if (isLetter && openDocument.getActiveEditorView()?.hasFocus()) setIsWriting(true);
    };
    const handleMove = ({ movementX, movementY }: PointerEvent) => {
      // The browser also tells of pages that move below the pointer.
      if (movementX || movementY) setIsWriting(false);
    };
    window.addEventListener("keydown", handleKey, { signal, capture: true });
    window.addEventListener("pointermove", handleMove, { signal });
    return () => listeners.abort();
  }, [openDocument]);
  return isWriting;
}
