/*
 * Tells why the book of a link did not open. It stays until the caller, told through `onDismiss`,
 * stops rendering it.
 */
import { Button } from "../../ui/Button";
import { Notice } from "../../ui/Notice";

interface DeepLinkErrorBannerProps {
  message: string;
  onDismiss: () => void;
}

export const DeepLinkErrorBanner = ({ message, onDismiss }: DeepLinkErrorBannerProps) => (
  <Notice type="error" className="app-banner">
    <p>Couldn't open the requested book from vantorel: {message}</p>
    <Button size="small" onClick={onDismiss}>
      Dismiss
    </Button>
  </Notice>
);
