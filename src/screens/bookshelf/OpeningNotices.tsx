import type { ReactNode } from "react";
import { Spinner } from "../../ui/Spinner";
import { ShelfNotice } from "./ShelfNotice";

export interface OpeningNoticesProps {
  /** A file that the system handed over is being uploaded. */
  openWithUploading?: boolean;
  openWithError?: string;
  onDismissOpenWithError: () => void;
  /** A book that a link names is being opened. */
  deepLinkOpening?: boolean;
  deepLinkError?: string;
  onDismissDeepLinkError: () => void;
}

/** How it goes with what the author has opened from elsewhere. */
export const OpeningNotices = (props: OpeningNoticesProps) => (
  <>
    {props.openWithUploading && <Progress>Uploading manuscript to Vantorel…</Progress>}
    {props.openWithError && (
      <ShelfNotice actionLabel="Dismiss" onAction={props.onDismissOpenWithError}>
        {props.openWithError}
      </ShelfNotice>
    )}
    {props.deepLinkOpening && <Progress>Opening book from vantorel…</Progress>}
    {props.deepLinkError && (
      <ShelfNotice actionLabel="Dismiss" onAction={props.onDismissDeepLinkError}>
        Couldn't open the requested book from vantorel: {props.deepLinkError}
      </ShelfNotice>
    )}
  </>
);

const Progress = ({ children }: { children: ReactNode }) => (
  <p className="bookshelf__progress" role="status">
    <Spinner />
    {children}
  </p>
);
