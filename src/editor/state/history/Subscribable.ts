/** Holds a record that others watch. A change puts a new record in its place. */
export class Subscribable<Snapshot> {
  private readonly listeners = new Set<() => void>();

  constructor(protected snapshot: Snapshot) {}

  /** Returns the function that ends the subscription. */
  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  getSnapshot = (): Snapshot => this.snapshot;

  protected setSnapshot(snapshot: Snapshot): void {
    this.snapshot = snapshot;
    this.notify();
  }

  protected notify(): void {
    for (const listener of this.listeners) listener();
  }
}
