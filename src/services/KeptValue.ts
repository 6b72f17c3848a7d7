import { openDB } from "idb";
import { Subscribable } from "../editor/state/history/Subscribable";
import { pause } from "../model/pause";
import { logger } from "./logger";
import { forgetStored, readStored } from "./pageStorage";

interface Kept<Value> {
  readonly value: Value;
  /** Whether it will be there the next time. Until the disk takes it, the page has it in mind. */
  readonly isKept: boolean;
}

type Change<Value> = (value: Value) => Value;

/** After a full disk, a browser may answer nothing more until it is started anew. */
const PATIENCE_MS = 3000;

/**
 * What the author has entered beside the books, for all windows. It has a database of its own, which writes at
 * once: the page's key-value store takes minutes when much lies in it, and loses what it has not written when
 * the window closes.
 */
export class KeptValue<Value> extends Subscribable<Kept<Value>> {
  /** Those that the disk lacks. */
  #changes: readonly Change<Value>[] = [];
  /** What it had last: the author may clear the page's data meanwhile. */
  #stored: Value | undefined;
  #turn = Promise.resolve();

  /** `check` makes a value of whatever is stored, also of nothing. */
  constructor(
    private readonly name: string,
    private readonly check: (stored: unknown) => Value,
  ) {
    super({ value: check(undefined), isKept: true });
  }

  /** Holds at once, and is made again on what the disk has by then. */
  change(change: Change<Value>): void {
    this.#changes = [...this.#changes, change];
    this.setSnapshot({ ...this.snapshot, value: change(this.snapshot.value) });
    // One turn may take several changes to the disk.
    this.#turn = this.#turn.then(() => (this.#changes.length > 0 ? this.#meetDisk() : undefined));
  }

  /** Ends when everything is here that was stored, or can't be had. */
  load(): Promise<void> {
    this.#turn = this.#turn.then(() => this.#meetDisk());
    return this.#turn;
  }

  async #meetDisk() {
    const changes = this.#changes;
    try {
      const stored = await Promise.race([
        this.#update(changes),
        pause(PATIENCE_MS).then(() => Promise.reject(new Error("The browser does not answer."))),
      ]);
      this.#stored = stored;
      this.#changes = this.#changes.slice(changes.length);
      this.setSnapshot({ value: apply(this.#changes, stored), isKept: true });
    } catch (error) {
      logger.warn("[KeptValue] The disk can't be used", { name: this.name, reason: String(error) });
      if (changes.length > 0) this.setSnapshot({ ...this.snapshot, isKept: false });
    }
  }

  /** In one transaction, so that no other window comes between. */
  async #update(changes: readonly Change<Value>[]): Promise<Value> {
    const database = await openDB<{ values: { key: string; value: unknown } }>(this.name, 1, {
      upgrade: (created) => void created.createObjectStore("values"),
    });
    try {
      const { store, done } = database.transaction("values", "readwrite", { durability: "strict" });
      const update = async () => {
        const kept = await store.get(KEY);
        // Earlier versions of the program had it in the key-value store.
        const value = apply(changes, this.check(kept ?? this.#stored ?? readStored(this.name)));
        if (changes.length > 0 || kept === undefined) await store.put(value, KEY);
        return value;
      };
      const [value] = await Promise.all([update(), done]);
      forgetStored(this.name);
      return value;
    } finally {
      database.close();
    }
  }
}

const KEY = "value";

const apply = <Value>(changes: readonly Change<Value>[], value: Value): Value =>
  changes.reduce((changed, change) => change(changed), value);
