import { Listeners } from "../../../model/Listeners";

/** Holds a record that others watch. A change puts a new record in its place. */
export class Subscribable<Snapshot> {
  private readonly listeners = new Listeners();

  constructor(protected snapshot: Snapshot) {}

  /** Returns the function that ends the subscription. */
  subscribe = this.listeners.add;

  getSnapshot = (): Snapshot => this.snapshot;

  protected setSnapshot(snapshot: Snapshot): void {
    this.snapshot = snapshot;
    this.notify();
  }

  protected notify(): void {
    this.listeners.tell();
  }
}
