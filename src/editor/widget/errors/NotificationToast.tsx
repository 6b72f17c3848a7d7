import { useState } from "react";
import { Notice } from "../../../ui/Notice";
import type { EditorNotification } from "./ErrorManager";

interface NotificationToastProps {
  notification: EditorNotification;
  onDismiss: () => void;
}

export function NotificationToast({ notification, onDismiss }: NotificationToastProps) {
  const [isExpanded, setIsExpanded] = useState(false);
  const { severity, message, details } = notification;
  return (
    <Notice
      type={severity}
      onDismiss={onDismiss}
      className={`docx-notification-toast docx-notification-${severity}`}
    >
      {message}
      {details && (
        <button type="button" aria-expanded={isExpanded} onClick={() => setIsExpanded(!isExpanded)}>
          {isExpanded ? "Hide details" : "Show details"}
        </button>
      )}
      {details && isExpanded && <pre>{details}</pre>}
    </Notice>
  );
}
