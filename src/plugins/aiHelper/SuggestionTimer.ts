/*
 * Waits for a pause in writing and then marks the caret's paragraph as one to offer help for. A
 * change of the document restarts the wait; when it ends, `offer` checks preferences, focus,
 * selection and paragraph afresh, since they may have changed meanwhile. The panel's state is
 * passed on to the page along the way.
 */
import type { EditorState, PluginView } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { getAiHelperState, setAiHelperIndicator } from "./aiHelperState";
import { getAiHelperPrefs } from "./assist/aiHelperPrefs";
import { isRangeSuppressed } from "./assist/suppressedRanges";
import { notifyPanelOpen } from "./panelOpenFlag";
import { caretParagraphRange } from "./text/assistTarget";
import { readText } from "./text/Passage";

/** Positions. There is little to say about a shorter paragraph. */
const MIN_SUGGEST_CHARS = 40;

/** Offers help for the paragraph that the author has just written in, once there is a pause. */
export class SuggestionTimer implements PluginView {
  private timer = 0;
  private offeredAt = 0;

  constructor(private readonly view: EditorView) {}

  // Runs on every key press.
  update({ state }: EditorView, before: EditorState): void {
    // Comes before the return below, because opening or closing the panel leaves the document as
    // it is.
    notifyPanelOpen(getAiHelperState(state)?.panelOpen ?? false);
    if (state.doc === before.doc) return;
    clearTimeout(this.timer);
    const { enabled, autoSuggest, pauseMs } = getAiHelperPrefs();
    if (enabled && autoSuggest) this.timer = window.setTimeout(this.offer, pauseMs);
  }

  destroy(): void {
    clearTimeout(this.timer);
    notifyPanelOpen(false);
  }

  /**
   * An arrow function, so that `this` holds when the timer calls it.
   */
  private offer = () => {
    const { view } = this;
    const { enabled, autoSuggest, cooldownMs } = getAiHelperPrefs();
    const isTime = Date.now() - this.offeredAt >= cooldownMs;
    if (!enabled || !autoSuggest || !isTime || view.composing || !view.hasFocus()) return;
    const { doc, selection } = view.state;
    if (!selection.empty || getAiHelperState(view.state)?.panelOpen !== false) return;
    const range = caretParagraphRange(view, MIN_SUGGEST_CHARS);
    if (!range || isRangeSuppressed(range, readText(doc, range))) return;
    // Set only when an offer is made: a refused one does not start the cooldown.
    this.offeredAt = Date.now();
    setAiHelperIndicator(view, range);
  };
}
