import { use, useRef, useState } from "react";
import { ErrorContext } from "../../editor/widget/errors/ErrorProvider";
import { logger } from "../../services/logger";
import { makePdf, type PdfExport, savePdf } from "./exportPdf";

type ExportState =
  | { phase: "idle" }
  /** The author waits for it, or goes on writing meanwhile. */
  | { phase: "busy"; isAwaited: boolean }
  /** The file dialog would take the keys of an author who writes: it waits for the next press. */
  | { phase: "ready"; pdf: File; isOfText: (() => boolean) | undefined };

/** One PDF at a time, from the first press to the saved file. */
export function usePdfExport(book: PdfExport) {
  const [state, setState] = useState<ExportState>({ phase: "idle" });
  const isAwaited = useRef(true);
  const notices = use(ErrorContext);

  const finish = async (): Promise<ExportState> => {
    if (state.phase === "ready" && state.isOfText?.()) {
      await savePdf(state.pdf);
      return { phase: "idle" };
    }
    const isOfText = book.rememberText?.();
    const pdf = await makePdf(book);
    if (!isAwaited.current) {
      notices?.showInfo("The PDF is ready. Press its button in the toolbar to save it.");
      return { phase: "ready", pdf, isOfText };
    }
    await savePdf(pdf);
    return { phase: "idle" };
  };
  const start = async () => {
    if (state.phase === "busy") return;
    isAwaited.current = true;
    setState({ phase: "busy", isAwaited: true });
    try {
      setState(await finish());
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      logger.error("[ExportPdf] Export failed:", { message });
      notices?.showError("The PDF could not be exported. Please try again.", message);
      setState({ phase: "idle" });
    }
  };
  const leave = () => {
    isAwaited.current = false;
    setState({ phase: "busy", isAwaited: false });
  };
  return { state, start, leave };
}
