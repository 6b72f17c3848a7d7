import type { PluginView, Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { useSyncExternalStore } from "react";
import { isArrival } from "../../../editor/schema/base/arrivingText";
import { Listeners } from "../../../model/Listeners";
import type { WritingSession } from "../../../services/records/writingSession";
import { buildWritingSession } from "./buildWritingSession";
import {
  buildEmptyPanelState,
  buildPanelState,
  type WritingIntelligenceState,
  type WritingOverlay,
} from "./WritingIntelligenceState";
import { WritingSessionBuffer } from "./WritingSessionBuffer";

/** A pause is as long as this at least. */
const PAUSE_THRESHOLD_MS = 3000;
/** While the author types, the figures change no more often. */
const LIVE_REFRESH_MS = 2000;

type StateListener = (state: WritingIntelligenceState) => void;

/** At most one session runs, for the open book. */
let session: WritingSessionBuffer | null = null;
let liveState = buildEmptyPanelState();
let refreshedAt = 0;
let pauseTimer = 0;
let editorView: EditorView | null = null;
const listeners = new Listeners<WritingIntelligenceState>();

/** Gives back the id of the session. One that runs is ended. */
export function startWISession(bookId: string): string {
  endWISession();
  session = new WritingSessionBuffer(bookId);
  refreshedAt = 0;
  const { sessionId } = session;
  publish({ ...buildEmptyPanelState(), isActive: true, sessionId });
  return sessionId;
}

/** Null when no session ran. */
export function endWISession(): WritingSession | null {
  const ended = getSessionSnapshot();
  if (!ended) return null;
  session = null;
  clearTimeout(pauseTimer);
  publish(buildEmptyPanelState());
  return ended;
}

export const getSessionSnapshot = (): WritingSession | null =>
  session && buildWritingSession(session);

export const getWIState = (): WritingIntelligenceState => liveState;

/** Calls the listener at once, too. Gives back the function that ends it. */
export function subscribeToWIState(listener: StateListener): () => void {
  listener(liveState);
  return listeners.add(listener);
}

export const useWritingIntelligenceState = (): WritingIntelligenceState =>
  useSyncExternalStore(subscribeToWIState, getWIState);

export function setActiveOverlay(overlay: WritingOverlay): void {
  refreshPanelState(overlay);
  redrawOverlay();
}

/** Computes the live figures anew. */
export function refreshPanelState(overlay = liveState.activeOverlay): void {
  publish(session ? buildPanelState(session, overlay) : buildEmptyPanelState());
}

/** The paragraphs in which something was written in this session. */
export const getTouchedParagraphs = () => session?.paragraphs.getAll() ?? [];

/** Runs on every key press, and must hear of each transaction once. */
export function recordTransaction(transaction: Transaction): void {
  if (session && transaction.docChanged && !isArrival(transaction)) session.record(transaction);
}

/** The `view` of the editing plug-in: notices when the author writes, and when not. */
export function followView(view: EditorView): PluginView {
  editorView = view;
  return {
    update({ state }, before) {
      if (session && state.doc !== before.doc) handleWriting();
    },
    destroy() {
      if (editorView === view) editorView = null;
      clearTimeout(pauseTimer);
    },
  };
}

// Runs on every key press.
function handleWriting(): void {
  clearTimeout(pauseTimer);
  pauseTimer = window.setTimeout(recordPause, PAUSE_THRESHOLD_MS);
  const now = Date.now();
  if (now - refreshedAt <= LIVE_REFRESH_MS) return;
  refreshedAt = now;
  refreshPanelState();
}

function recordPause(): void {
  const durationMs = session ? Date.now() - session.lastActivityTime : 0;
  // The last change may be older than the session, or have been the book's own arrival.
  if (!session || !editorView || durationMs < PAUSE_THRESHOLD_MS) return;
  const { doc, selection } = editorView.state;
  session.recordPause(doc, selection.from, durationMs);
  refreshPanelState();
  if (liveState.activeOverlay !== "none") redrawOverlay();
}

/** The editor asks its plug-ins what there is to draw after each transaction. */
function redrawOverlay(): void {
  editorView?.dispatch(editorView.state.tr);
}

function publish(state: WritingIntelligenceState): void {
  liveState = state;
  listeners.tell(state);
}
