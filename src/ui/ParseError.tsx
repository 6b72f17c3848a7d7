import "./ParseError.css";

/** Stands in for a document that could not be read. */
export const ParseError = ({ message }: { message: string }) => (
  <div className="docx-parse-error" role="alert">
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <circle cx="12" cy="12" r="10" />
      <path d="M12 8v4M12 16h.01" />
    </svg>
    <h3>Failed to Load Document</h3>
    <p>{message}</p>
  </div>
);
