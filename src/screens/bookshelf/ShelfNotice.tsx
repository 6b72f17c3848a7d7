import type { ReactNode } from "react";
import { Button } from "../../ui/Button";
import { Notice } from "../../ui/Notice";

interface ShelfNoticeProps {
  actionLabel?: string;
  /** Without it there is no button. */
  onAction?: () => void;
  children: ReactNode;
}

/** What has gone wrong, above the list, and what can be done about it. */
export const ShelfNotice = ({ actionLabel, onAction, children }: ShelfNoticeProps) => (
  <Notice type="error" className="bookshelf__notice">
    <p>{children}</p>
    {onAction && (
      <Button size="small" onClick={onAction}>
        {actionLabel}
      </Button>
    )}
  </Notice>
);
