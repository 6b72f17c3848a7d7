import { useCallback, useEffect, useRef, useState } from "react";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import type { DocxEditorHandle, PageSizeTwips } from "../../editor/widget/DocxEditorHandle";
import { writePrintStyle } from "../../editor/widget/page/printPages";
import type { Document } from "../../model/document";
import { copySettledPages } from "./copySettledPages";
import { fetchManuscript } from "./fetchManuscript";

interface PrintedPages {
  size: PageSizeTwips;
  element: HTMLElement;
}

/**
 * All pages of a manuscript and nothing else, for a browser that makes a PDF of them. `data-print` of
 * the root element tells it how far they are.
 */
export function PrintPage({ address }: { address: string }) {
  const editor = useRef<DocxEditorHandle>(null);
  const [manuscript, setManuscript] = useState<Document>();
  const [printed, setPrinted] = useState<PrintedPages>();
  useEffect(() => {
    tell("painting");
    fetchManuscript(address).then(setManuscript, fail);
  }, [address]);
  const isCopying = useRef(false);
  const copyPages = useCallback(({ pagesContainer }: RenderedDomContext) => {
    // They are painted again with every font that arrives.
    if (isCopying.current || !editor.current) return;
    isCopying.current = true;
    const size = editor.current.getPageSize();
    copySettledPages(pagesContainer).then((element) => setPrinted({ size, element }), fail);
  }, []);
  const showCopy = useCallback(
    (box: HTMLElement | null) => {
      if (!box || !printed) return;
      box.replaceChildren(printed.element);
      picturesLoaded(box).then(() => tell("ready"));
    },
    [printed],
  );
  if (printed) {
    return (
      <>
        <style>{writePrintStyle(printed.size)}</style>
        <div ref={showCopy} />
      </>
    );
  }
  return (
    manuscript && (
      <DocxEditor
        ref={editor}
        document={manuscript}
        readOnly
        onRenderedDomContextReady={copyPages}
        onError={fail}
      />
    )
  );
}

function tell(state: "painting" | "ready" | "failed"): void {
  document.documentElement.dataset.print = state;
}

function fail(error: unknown): void {
  document.documentElement.dataset.printError =
    error instanceof Error ? error.message : String(error);
  tell("failed");
}

const picturesLoaded = (box: HTMLElement) =>
  // One that can't be shown is missing on the screen, too.
  Promise.allSettled([...box.querySelectorAll("img")].map((picture) => picture.decode()));
