import { type RefObject, useCallback, useEffect, useRef, useState } from "react";
import { type CountedEditor, countEditorPages, getEditingView } from "./countedEditor";
import { PagewrightShadow } from "./PagewrightShadow";

interface ShadowedBook {
  bookId: string;
  editor: RefObject<CountedEditor | null>;
  /** Given the editor's page count whenever it was read. Must stay the same function. */
  onPageCount: (pageCount: number) => void;
}

/** Has the editor's page count checked by the Pagewright engine while a book is open. */
export function usePagewrightShadow({ bookId, editor, onPageCount }: ShadowedBook) {
  /** The page count on which editor and engine agree; null while that is not certain. */
  const [verifiedNativePageCount, setVerifiedNativePageCount] = useState<number | null>(null);
  const shadow = useRef<PagewrightShadow>(null);

  useEffect(() => {
    const opened = new PagewrightShadow(bookId, {
      getText: () => {
        const view = getEditingView(editor.current);
        return view && { doc: view.state.doc, root: view.dom };
      },
      getPageCount: () => countEditorPages(editor.current),
      onPageCount,
      onVerified: setVerifiedNativePageCount,
    });
    shadow.current = opened;
    return () => {
      opened.stop();
      setVerifiedNativePageCount(null);
    };
  }, [bookId, editor, onPageCount]);

  const noteEdit = useCallback(() => shadow.current?.noteEdit(), []);
  return { verifiedNativePageCount, noteEdit };
}
