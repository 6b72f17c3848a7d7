import type { Node } from "prosemirror-model";
import type { PluginKey, PluginView } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { logger } from "../../../services/logger";

/** Milliseconds after the last change. */
export const TYPING_DEBOUNCE_MS = 300;

/** What every plug-in keeps that finds things in the text. */
export interface RescanState {
  /** The text has changed since the items were found. */
  needsRescan: boolean;
  /** The document whose positions the items have; null as long as nothing was scanned. */
  itemsDoc: Node | null;
}

export interface DeferredRescan<State extends RescanState> {
  key: PluginKey<State>;
  /** What the items depend on besides the text: what was found with another is dropped. */
  readInput: (state: State) => unknown;
  /**
   * Finds the items of `doc`. They go into the plug-in's meta, together with `itemsDoc`; null leaves
   * all as it is.
   */
  rescan: (doc: Node, state: State) => Partial<State> | null | Promise<Partial<State> | null>;
  /** What the author has selected among the items, by now: it stays selected where it is in `doc`. */
  followSelection?: (state: State, doc: Node) => Partial<State>;
  delayMs?: number;
}

/** The `view` of a plug-in that scans the text again once the author pauses. */
export const createDeferredRescanView =
  <State extends RescanState>(deferred: DeferredRescan<State>) =>
  (view: EditorView): PluginView =>
    new DeferredRescanView(view, deferred);

class DeferredRescanView<State extends RescanState> implements PluginView {
  private timer = 0;
  private dueAt = 0;
  private latestRun = 0;
  private latestInput: unknown;
  private isDestroyed = false;

  constructor(
    private readonly view: EditorView,
    private readonly deferred: DeferredRescan<State>,
  ) {
    const state = this.readState();
    this.latestInput = state && deferred.readInput(state);
    this.update();
  }

  // Runs on every key press: the timer runs on, and finds out itself that it came too early.
  update(): void {
    const state = this.readState();
    if (!state?.needsRescan) return;
    const { readInput, delayMs = TYPING_DEBOUNCE_MS } = this.deferred;
    if (readInput(state) !== this.latestInput) {
      // The author has switched something on, and waits for it.
      clearTimeout(this.timer);
      this.timer = window.setTimeout(this.run);
      return;
    }
    this.dueAt = performance.now() + delayMs;
    if (this.timer === 0) this.timer = window.setTimeout(this.runIfDue, delayMs);
  }

  destroy(): void {
    clearTimeout(this.timer);
    this.isDestroyed = true;
  }

  private readState = () => this.deferred.key.getState(this.view.state);

  private runIfDue = () => {
    const remainingMs = this.dueAt - performance.now();
    if (remainingMs > 1) this.timer = window.setTimeout(this.runIfDue, remainingMs);
    else this.run();
  };

  private run = async () => {
    this.timer = 0;
    const state = this.readState();
    if (!state?.needsRescan) return;
    const { key, readInput, rescan, followSelection } = this.deferred;
    const run = ++this.latestRun;
    this.latestInput = readInput(state);
    const { doc } = this.view.state;
    try {
      const found = await rescan(doc, state);
      const now = this.readState();
      const isWanted = run === this.latestRun && now && readInput(now) === readInput(state);
      if (!found || !isWanted || this.isDestroyed) return;
      const result = { ...found, ...followSelection?.(now, doc), itemsDoc: doc };
      this.view.dispatch(this.view.state.tr.setMeta(key, result));
    } catch (error) {
      // The items stay as they are, and the next change asks again.
      logger.warn("[overlays] Scanning the text failed", { error: String(error) });
    }
  };
}
