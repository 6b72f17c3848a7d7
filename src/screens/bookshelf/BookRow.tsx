/*
 * Draws one book of the shelf as a table row, with its texts worked out by the helpers in
 * bookFacts and analysisLabel. The row keeps no state: a click on the title cell or on the button
 * hands the record back through onOpen. Since memo compares the props by identity, a row is
 * skipped only if the parent passes the same record, status and onOpen as before.
 */
import { memo } from "react";
import type { BookStatus } from "../../services/records/analysisStatus";
import type { BookRecord } from "../../services/records/bookRecord";
import { Button } from "../../ui/Button";
import { Spinner } from "../../ui/Spinner";
import { relTime } from "../relTime";
import { analysisLabel, getAnalysisBadges } from "./analysisLabel";
import { BookCover } from "./BookCover";
import { hasUnpublishedDraft, lastEditedAt, wordCountLabel } from "./bookFacts";

interface BookRowProps {
  book: BookRecord;
  /** Undefined until it is known. */
  status: BookStatus | undefined;
  /**
   * BookList passes no status when this is true. The "Status error" tag then takes the place of
   * the badges.
   */
  hasStatusFailed: boolean;
  /**
   * While true, neither the title cell nor the disabled button calls onOpen, so a second click
   * does not open the book twice.
   */
  isOpening: boolean;
  onOpen: (book: BookRecord) => void;
}

/** A shelf may hold hundreds: each is drawn again only when something of its own changes. */
export const BookRow = memo(function BookRow(props: BookRowProps) {
  const { book, status, hasStatusFailed, isOpening, onOpen } = props;
  const analysis = analysisLabel(book, status);
  // For a book that is not marked as completely analysed, the record is enough to show the label.
  // For one that is, the label waits until the status has come or failed. The value may be the
  // status itself, and serves only as a condition.
  const isAnalysisKnown = !book.manuscriptAnalysisComplete || status || hasStatusFailed;
  const isDraft = hasUnpublishedDraft(book);
  return (
    <tr className={isDraft ? "has-ribbon" : undefined}>
      <th scope="row" onClick={() => isOpening || onOpen(book)}>
        <BookCover title={book.title ?? ""} />
        <span className="bookshelf__title" title={book.title}>
          {book.title}
        </span>
        {isDraft && (
          <span className="bookshelf__draft" title="Unsaved-to-publish edits in the cloud draft">
            draft
          </span>
        )}
        {book.versionLabel && <small>{book.versionLabel}</small>}
      </th>
      <TimeCell time={book.createdAt} />
      <TimeCell time={lastEditedAt(book)} />
      <td>{wordCountLabel(book)}</td>
      <td>
        {isAnalysisKnown && <span className={`is-${analysis.color}`}>{analysis.text}</span>}
        <small>
          {hasStatusFailed ? (
            <span className="bookshelf__tag is-danger">Status error</span>
          ) : (
            getAnalysisBadges(status).map(({ key, label, color }) => (
              <span key={key} className={`bookshelf__tag is-${color}`}>
                {label}
              </span>
            ))
          )}
        </small>
      </td>
      <td>
        <Button
          aria-label={`${isOpening ? "Opening" : "Open"} ${book.title ?? ""}`}
          disabled={isOpening}
          onClick={() => onOpen(book)}
        >
          {isOpening && <Spinner />}
          {isOpening ? "Opening…" : "Open"}
        </Button>
      </td>
    </tr>
  );
});

/**
 * A missing time gives a dash without a tooltip, and so does 0. Otherwise the tooltip holds the
 * full local time.
 */
const TimeCell = ({ time }: { time: number | undefined }) => (
  <td title={time ? new Date(time).toLocaleString() : undefined}>{time ? relTime(time) : "—"}</td>
);
