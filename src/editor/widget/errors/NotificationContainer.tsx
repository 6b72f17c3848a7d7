/*
 * Draws a toast for each message that has not been dismissed, in the order of the list, and ties
 * its close button to the message's id.
 */
import "./notifications.css";
import type { EditorNotification } from "./ErrorManager";
import { NotificationToast } from "./NotificationToast";

interface NotificationContainerProps {
  notifications: readonly EditorNotification[];
  onDismiss: (id: string) => void;
}

/** The messages at the upper right of the window. */
export function NotificationContainer({ notifications, onDismiss }: NotificationContainerProps) {
  // A dismissed message stays in the list for a moment, so an empty view does not mean an empty
  // list.
  const shown = notifications.filter(({ dismissed }) => !dismissed);
  if (shown.length === 0) return null;
  return (
    <div className="docx-notification-container">
      {shown.map((notification) => (
        <NotificationToast
          key={notification.id}
          notification={notification}
          onDismiss={() => onDismiss(notification.id)}
        />
      ))}
    </div>
  );
}
