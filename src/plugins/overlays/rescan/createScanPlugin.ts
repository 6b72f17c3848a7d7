import type { Node } from "prosemirror-model";
import { Plugin, type Transaction } from "prosemirror-state";
import { createDeferredRescanView, type DeferredRescan, type RescanState } from "./deferredRescan";

/** A plug-in that finds things in the text, and finds them again after changes. */
interface ScanPlugin<State extends RescanState> extends DeferredRescan<State> {
  initial: State;
  /** Whether there is anything to look for. */
  isOn: (state: State) => boolean;
  /** Finds at once what a new input asks for; without it, that waits for the next pause. */
  scanAtOnce?: (doc: Node, state: State) => Partial<State>;
}

/** For the first state. */
export const NOTHING_SCANNED: RescanState = { needsRescan: false, itemsDoc: null };

/** The meta of the plug-in holds new values for fields of its state. */
export const createScanPlugin = <State extends RescanState>(spec: ScanPlugin<State>) =>
  new Plugin<State>({
    key: spec.key,
    state: { init: () => spec.initial, apply: (tr, state) => applyTransaction(spec, tr, state) },
    view: createDeferredRescanView(spec),
  });

function applyTransaction<State extends RescanState>(
  { key, isOn, readInput, scanAtOnce }: ScanPlugin<State>,
  tr: Transaction,
  state: State,
): State {
  const meta: Partial<State> | undefined = tr.getMeta(key);
  // What most key presses come to.
  if (!meta) {
    const isStale = tr.docChanged && !state.needsRescan && isOn(state);
    return isStale ? { ...state, needsRescan: true } : state;
  }
  const next = { ...state, ...meta };
  // The author may have typed on since the text was scanned.
  if (meta.itemsDoc) return { ...next, needsRescan: meta.itemsDoc !== tr.doc };
  const isOff = !isOn(state) && !isOn(next);
  if (isOff || readInput(next) === readInput(state)) return next;
  if (!scanAtOnce) return { ...next, needsRescan: isOn(next) };
  return { ...next, ...scanAtOnce(tr.doc, next), itemsDoc: tr.doc, needsRescan: false };
}
