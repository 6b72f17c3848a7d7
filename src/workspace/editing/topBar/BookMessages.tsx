import { Spinner } from "../../../ui/Spinner";
import type { OpenBook } from "../OpenBook";
import { useOpenBookState } from "../screenParts";

interface BookMessagesProps {
  openBook: OpenBook;
  /** Something is going on of which the status tells. */
  isBusy?: boolean;
}

/** What was last told about the open book, and what has failed. */
export function BookMessages({ openBook, isBusy = false }: BookMessagesProps) {
  const { status, error } = useOpenBookState(openBook);
  return (
    <>
      {(isBusy || status) && (
        <small role="status" className="top-bar__message" title={status}>
          {isBusy && <Spinner />} {status}
        </small>
      )}
      {error && (
        <small role="alert" className="top-bar__message top-bar__message--error" title={error}>
          {error}
        </small>
      )}
    </>
  );
}
