import { useEffect, useState } from "react";
import type { EditorCursorInfo } from "../../../editor/widget/DocxEditorHandle";
import type { OpenBook } from "../OpenBook";

/** The caret is looked up after the key press, not within it. */
const LOOK_MS = 100;

/** Where the caret stands on its page, null while text is selected. */
export function useCursorInfo(openBook: OpenBook): EditorCursorInfo | null {
  const [info, setInfo] = useState<EditorCursorInfo | null>(null);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const look = () => {
      timer = undefined;
      setInfo(openBook.docxEditorRef.current?.getCursorInfo() ?? null);
    };
    const lookSoon = () => {
      timer ??= setTimeout(look, LOOK_MS);
    };
    // With another page setup, the caret stands elsewhere in the same text.
    const stops = [openBook.onSelection(lookSoon), openBook.onEdit(lookSoon)];
    return () => {
      for (const stop of stops) stop();
      clearTimeout(timer);
    };
  }, [openBook]);
  return info;
}
