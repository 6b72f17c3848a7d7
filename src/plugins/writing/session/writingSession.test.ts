/*
 * Checks that a document change which was not recorded as typing leaves no pause behind when the
 * pause timer fires.
 */
import type { EditorView } from "prosemirror-view";
import { expect, onTestFinished, test, vi } from "vitest";
import { stateOf } from "../../../editor/schema/testDocs";
import { endWISession, followView, getWIState, startWISession } from "./writingSession";

test("a book that has just opened is no pause in the writing", () => {
  vi.useFakeTimers();
  // The pause timer is set through window.setTimeout, so window must be the global object whose
  // timers are faked.
  vi.stubGlobal("window", globalThis);
  onTestFinished(() => {
    endWISession();
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });
  startWISession("book");
  const view = { state: stateOf("One") } as EditorView;
  followView(view).update?.(view, stateOf(""));
  // Longer than the 3000 ms of the pause timer, so recordPause has run before the check.
  vi.advanceTimersByTime(5000);
  expect(getWIState()).toMatchObject({ isActive: true, pauseCount: 0, paragraphMetrics: [] });
});
