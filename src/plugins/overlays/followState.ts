import type { PluginKey } from "prosemirror-state";
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";

/**
 * Lets an overlay show the state of an editing plug-in. It is drawn again when something else is to be
 * seen in it: `readShown` lists what that depends on.
 */
export function followState<State>(
  key: PluginKey<State>,
  readShown: (state: State) => readonly unknown[],
): Required<Pick<EditorPlugin<State | undefined>, "initialize" | "onStateChange">> {
  let last: State | undefined;
  return {
    initialize(view) {
      last = undefined; // the host waits for the next state before it draws
      return key.getState(view.state);
    },
    // Asked after every key press, and mostly the state is the same.
    onStateChange(view) {
      const before = last;
      last = key.getState(view.state);
      if (!last || last === before) return undefined;
      const shown = readShown(last);
      const shownBefore = before ? readShown(before) : [];
      return shown.some((value, index) => value !== shownBefore[index]) ? last : undefined;
    },
  };
}
