import { Subscribable } from "../../state/history/Subscribable";

export interface EditorNotification {
  readonly id: string;
  readonly message: string;
  readonly severity: "error" | "warning" | "info";
  readonly details?: string;
  /** Milliseconds since 1970. */
  readonly timestamp: number;
  /** Out of sight, and soon out of the list. */
  readonly dismissed?: boolean;
}

interface ErrorSnapshot {
  /** The oldest first. */
  readonly notifications: readonly EditorNotification[];
}

/** After which what is no error goes by itself. */
const SHOWN_MS = 5000;
const REMOVAL_DELAY_MS = 300;

/** Keeps the short messages to the author. */
export class ErrorManager extends Subscribable<ErrorSnapshot> {
  private idCounter = 0;
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  constructor() {
    super({ notifications: [] });
  }

  // Each gives back the id of the notification.

  showError = (message: string, details?: string) => this.post("error", message, details);

  showWarning = (message: string, details?: string) => this.post("warning", message, details);

  showInfo = (message: string, details?: string) => this.post("info", message, details);

  dismiss = (id: string): void => {
    this.change((all) => all.map((one) => (one.id === id ? { ...one, dismissed: true } : one)));
    this.runLater(REMOVAL_DELAY_MS, () => this.change((all) => all.filter((one) => one.id !== id)));
  };

  clearAll = (): void => {
    this.cancelTimers();
    this.setSnapshot({ notifications: [] });
  };

  /** Without a word to those who watch: they are going too. */
  destroy(): void {
    this.cancelTimers();
    this.snapshot = { notifications: [] };
  }

  private post(severity: EditorNotification["severity"], message: string, details?: string) {
    const timestamp = Date.now();
    const id = `error-${++this.idCounter}-${timestamp}`;
    this.change((all) => [...all, { id, message, severity, details, timestamp }]);
    if (severity !== "error") this.runLater(SHOWN_MS, () => this.dismiss(id));
    return id;
  }

  private change(
    update: (all: readonly EditorNotification[]) => readonly EditorNotification[],
  ): void {
    this.setSnapshot({ notifications: update(this.getSnapshot().notifications) });
  }

  private runLater(ms: number, action: () => void): void {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      action();
    }, ms);
    this.timers.add(timer);
  }

  private cancelTimers(): void {
    for (const timer of this.timers) clearTimeout(timer);
    this.timers.clear();
  }
}
