/*
 * Offers the methods of one message manager through a context and draws its messages after the
 * children. A call such as `showError` changes the manager's snapshot; the subscription then
 * renders the provider again, and both the context and the container get the new list.
 */
import { createContext, type ReactNode, useMemo, useState, useSyncExternalStore } from "react";
import { type EditorNotification, ErrorManager } from "./ErrorManager";
import { NotificationContainer } from "./NotificationContainer";

type Show = (message: string, details?: string) => void;

interface ErrorContextValue {
  /** With those that have just been dismissed. */
  readonly notifications: readonly EditorNotification[];
  readonly showError: Show;
  readonly showWarning: Show;
  readonly showInfo: Show;
  readonly dismissNotification: (id: string) => void;
  readonly clearNotifications: () => void;
}

/**
 * Null outside a provider, so readers must allow for that.
 */
export const ErrorContext = createContext<ErrorContextValue | null>(null);

/** Lets everything in it speak to the author. */
export function ErrorProvider({ children }: { children?: ReactNode }) {
  const [manager] = useState(() => new ErrorManager());
  const { notifications } = useSyncExternalStore(manager.subscribe, manager.getSnapshot);
  // A new object for each new list, so a message renders all readers of the context again, even
  // those that only call the methods.
  const value = useMemo<ErrorContextValue>(
    () => ({
      notifications,
      showError: manager.showError,
      showWarning: manager.showWarning,
      showInfo: manager.showInfo,
      dismissNotification: manager.dismiss,
      clearNotifications: manager.clearAll,
    }),
    [manager, notifications],
  );
  return (
    <ErrorContext value={value}>
      {children}
      <NotificationContainer notifications={notifications} onDismiss={manager.dismiss} />
    </ErrorContext>
  );
}
