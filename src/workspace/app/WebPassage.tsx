/*
 * Shows how the opening of a linked book goes, and sends the browser to its shelf when there is
 * nothing to open. A failure stops that, so that the author can read it and leave by the button.
 */
import { useEffect } from "react";
import { Button } from "../../ui/Button";
import type { AppState } from "./AppStore";
import { getVantorelBookshelfUrl } from "./getVantorelBookshelfUrl";
import { OpeningOverlay, ReturningOverlay } from "./webOverlays";

/** A plain browser has its bookshelf on a page of its own: this one only opens the book of a link. */
export function WebPassage({ state }: { state: AppState }) {
  const { pendingDeepLinkBookId, deepLinkOpening, deepLinkError } = state;
  // A render in which neither holds, and no error either, sends the browser away, so waiting has
  // to pass into opening without a gap.
  const isOpening = deepLinkOpening || pendingDeepLinkBookId !== undefined;
  const isReturning = !isOpening && !deepLinkError;
  useEffect(() => {
    // `replace` drops this page from the history; otherwise Back would land here and be sent off
    // again.
    if (isReturning) window.location.replace(getVantorelBookshelfUrl());
  }, [isReturning]);

  if (deepLinkError) {
    return (
      <main className="app-waiting">
        <div className="app-failure" role="alert">
          <p>Couldn't open the requested book from Vantorel: {deepLinkError}</p>
          <Button
            variant="filled"
            onClick={() => window.location.assign(getVantorelBookshelfUrl())}
          >
            Return to Vantorel Bookshelf
          </Button>
        </div>
      </main>
    );
  }
  return isOpening ? <OpeningOverlay /> : <ReturningOverlay />;
}
