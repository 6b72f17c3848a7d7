/*
 * Draws one message as a notice in the style of its severity, with a button that unfolds the
 * details.
 */
import { useState } from "react";
import { LinkButton } from "../../../ui/LinkButton";
import { Notice } from "../../../ui/Notice";
import type { EditorNotification } from "./ErrorManager";

interface NotificationToastProps {
  notification: EditorNotification;
  onDismiss: () => void;
}

export function NotificationToast({ notification, onDismiss }: NotificationToastProps) {
  // Belongs to this toast alone and lasts while it is mounted, so other messages coming or going
  // do not fold it up.
  const [isExpanded, setIsExpanded] = useState(false);
  const { severity, message, details } = notification;
  // Missing or empty details leave out the button too.
  return (
    <Notice
      type={severity}
      onDismiss={onDismiss}
      className={`docx-notification-toast docx-notification-${severity}`}
    >
      {message}
      {details && (
        <LinkButton aria-expanded={isExpanded} onClick={() => setIsExpanded(!isExpanded)}>
          {isExpanded ? "Hide details" : "Show details"}
        </LinkButton>
      )}
      {details && isExpanded && <pre>{details}</pre>}
    </Notice>
  );
}
