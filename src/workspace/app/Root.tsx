/*
 * Decides what the page is: parity mode comes first, then a print address, and otherwise the
 * application, which alone gets this error boundary.
 */
import { ErrorBoundary } from "../../editor/widget/errors/ErrorBoundary";
import { ParityBootstrap } from "../parity/ParityBootstrap";
import { PrintPage } from "../print/PrintPage";
import { App } from "./App";

/** What the page mounts, and nothing beside it. */
export function Root() {
  if (window.QUILLDESK_PARITY_MODE === true) return <ParityBootstrap />;
  // An empty `?print=` is falsy and leads to the application.
  const printed = new URLSearchParams(location.search).get("print");
  if (printed) return <PrintPage address={printed} />;
  return (
    <ErrorBoundary showDetails={false}>
      <App />
    </ErrorBoundary>
  );
}
