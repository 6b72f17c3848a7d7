import type { ReactNode } from "react";
import { Button } from "../../ui/Button";
import { Notice } from "../../ui/Notice";

type ShelfNoticeProps = { children: ReactNode } & (
  | { actionLabel: string; onAction: () => void }
  | { actionLabel?: undefined; onAction?: undefined }
);

/** What has gone wrong, above the list, and what can be done about it. */
export const ShelfNotice = ({ actionLabel, onAction, children }: ShelfNoticeProps) => (
  <Notice type="error" className="bookshelf__notice">
    <p>{children}</p>
    {actionLabel && (
      <Button size="small" onClick={onAction}>
        {actionLabel}
      </Button>
    )}
  </Notice>
);
