import { Button } from "../../ui/Button";
import { Notice } from "../../ui/Notice";

interface ErrorBannerProps {
  message: string;
  onDismiss: () => void;
}

/** Why something from elsewhere didn't open, above the book that is still open. */
export const ErrorBanner = ({ message, onDismiss }: ErrorBannerProps) => (
  <Notice type="error" className="app-banner">
    <p title={message}>{message}</p>
    <Button size="small" onClick={onDismiss}>
      Dismiss
    </Button>
  </Notice>
);

export const DeepLinkErrorBanner = ({ message, onDismiss }: ErrorBannerProps) => (
  <ErrorBanner
    message={`Couldn't open the requested book from vantorel: ${message}`}
    onDismiss={onDismiss}
  />
);
