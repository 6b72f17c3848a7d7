import type { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";

/**
 * Lets an overlay show the state of an editing plug-in. It is drawn again when something else is to be
 * seen in it: `readShown` lists what that depends on.
 */
export function followState<State>(
  key: PluginKey<State>,
  readShown: (state: State) => readonly unknown[],
): Required<Pick<EditorPlugin<State | undefined>, "initialize" | "onStateChange">> {
  // Plug-ins outlive the books, whose texts are in their states.
  const known = new WeakMap<EditorView, State>();
  return {
    initialize(view) {
      known.delete(view); // the host waits for the next state before it draws
      return key.getState(view.state);
    },
    // Asked after every key press, and mostly the state is the same.
    onStateChange(view) {
      const before = known.get(view);
      const state = key.getState(view.state);
      if (!state || state === before) return undefined;
      known.set(view, state);
      const shown = readShown(state);
      const shownBefore = before ? readShown(before) : [];
      return shown.some((value, index) => value !== shownBefore[index]) ? state : undefined;
    },
  };
}
