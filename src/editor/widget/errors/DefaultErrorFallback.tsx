/*
 * Draws the panel that stands in for content that failed to render, with a fixed message, optional
 * details and a button. It holds no state: whether the content comes back depends on what
 * `onReset` does.
 */
import "./DefaultErrorFallback.css";
import type { ErrorInfo } from "react";
import { Button } from "../../../ui/Button";

interface DefaultErrorFallbackProps {
  error: Error;
  /**
   * Still null when the panel is first drawn after an error; until it comes, the details show the
   * message alone.
   */
  errorInfo: ErrorInfo | null;
  showDetails: boolean;
  onReset: () => void;
}

export const DefaultErrorFallback = ({
  error,
  errorInfo,
  showDetails,
  onReset,
}: DefaultErrorFallbackProps) => (
  <div className="docx-error-fallback" role="alert">
    <svg viewBox="0 0 48 48" aria-hidden="true">
      <circle cx="24" cy="24" r="20" />
      <path d="M24 14v12M24 30v2" />
    </svg>
    <h3>Something went wrong</h3>
    <p>
      An error occurred while rendering this component. Please try again or contact support if the
      problem persists.
    </p>
    {showDetails && (
      <pre>
        <b>Error:</b> {error.message}
        {errorInfo && (
          <>
            {"\n\n"}
            <b>Component Stack:</b>
            {errorInfo.componentStack}
          </>
        )}
      </pre>
    )}
    <Button variant="filled" onClick={onReset}>
      Try Again
    </Button>
  </div>
);
