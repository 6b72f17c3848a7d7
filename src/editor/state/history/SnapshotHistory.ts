import { Subscribable } from "./Subscribable";

export interface HistoryEntry<State> {
  readonly state: State;
  /** When the entry was made or last joined, in milliseconds. */
  readonly timestamp: number;
  readonly description?: string | undefined;
}

export interface SnapshotHistoryOptions<State> {
  maxEntries?: number;
  /** Milliseconds: a state that comes sooner after the last one joins its entry. */
  groupingInterval?: number;
  /** Whether it may. `first` is the state before all that have joined. */
  canJoin?: (first: State, next: State) => boolean;
  isEqual?: (a: State, b: State) => boolean;
  onUndo?: (state: State) => void;
  onRedo?: (state: State) => void;
}

interface Versions<State> {
  readonly state: State;
  /** Both begin with the oldest entry. */
  readonly undoStack: readonly HistoryEntry<State>[];
  readonly redoStack: readonly HistoryEntry<State>[];
}

export const defaultIsEqual = (a: unknown, b: unknown): boolean =>
  JSON.stringify(a) === JSON.stringify(b);

/** Whole states, between which one can step back and forth. */
export class SnapshotHistory<State> extends Subscribable<Versions<State>> {
  options: SnapshotHistoryOptions<State> = {};
  private lastPush = 0;
  private isStepping = false;

  constructor(public initialState: State) {
    super({ state: initialState, undoStack: [], redoStack: [] });
  }

  push = (state: State, description?: string): void => {
    const { maxEntries = 100, groupingInterval = 500 } = this.options;
    const { isEqual = defaultIsEqual, canJoin = () => true } = this.options;
    const versions = this.getSnapshot();
    if (isEqual(versions.state, state)) return;
    if (this.isStepping) {
      this.amend(state);
      return;
    }
    const now = Date.now();
    const last = now - this.lastPush < groupingInterval ? versions.undoStack.at(-1) : undefined;
    const top = last && canJoin(last.state, state) ? last : undefined;
    const entry = top
      ? { ...top, timestamp: now, description: description ?? top.description }
      : { state: versions.state, timestamp: now, description };
    const undoStack = [...versions.undoStack.slice(0, top ? -1 : undefined), entry];
    this.lastPush = now;
    this.setSnapshot({
      state,
      undoStack: undoStack.slice(Math.max(undoStack.length - maxEntries, 0)),
      redoStack: [],
    });
  };

  /** Sets the state right without a step that could be undone. */
  amend = (state: State): void => {
    this.setSnapshot({ ...this.getSnapshot(), state });
  };

  /** The state that holds again; nothing when there is none to go back to. */
  undo = (): State | undefined => {
    const { state, undoStack, redoStack } = this.getSnapshot();
    const entry = undoStack.at(-1);
    if (!entry) return undefined;
    this.stepTo({
      state: entry.state,
      undoStack: undoStack.slice(0, -1),
      redoStack: [...redoStack, { state, timestamp: Date.now() }],
    });
    this.options.onUndo?.(entry.state);
    return entry.state;
  };

  redo = (): State | undefined => {
    const { state, undoStack, redoStack } = this.getSnapshot();
    const entry = redoStack.at(-1);
    if (!entry) return undefined;
    this.stepTo({
      state: entry.state,
      undoStack: [...undoStack, { state, timestamp: Date.now() }],
      redoStack: redoStack.slice(0, -1),
    });
    this.options.onRedo?.(entry.state);
    return entry.state;
  };

  /** What is pushed in answer to a step, before the page does anything else, is part of it. */
  private stepTo(versions: Versions<State>): void {
    this.lastPush = 0; // the entry on top is an older one, which no new state joins
    this.isStepping = true;
    setTimeout(() => {
      this.isStepping = false;
    });
    this.setSnapshot(versions);
  }

  clear = (): void => {
    this.setSnapshot({ state: this.getSnapshot().state, undoStack: [], redoStack: [] });
  };

  reset = (state: State = this.initialState): void => {
    this.lastPush = 0;
    this.setSnapshot({ state, undoStack: [], redoStack: [] });
  };

  getState = (): State => this.getSnapshot().state;

  getUndoStack = (): HistoryEntry<State>[] => [...this.getSnapshot().undoStack];

  getRedoStack = (): HistoryEntry<State>[] => [...this.getSnapshot().redoStack];

  transformAll = (transform: (state: State) => State): void => {
    const { state, undoStack, redoStack } = this.getSnapshot();
    const transformEntry = (entry: HistoryEntry<State>) => ({
      ...entry,
      state: transform(entry.state),
    });
    this.setSnapshot({
      state: transform(state),
      undoStack: undoStack.map(transformEntry),
      redoStack: redoStack.map(transformEntry),
    });
  };
}
