/*
 * Leads plug-ins through beginning, changes and end, and keeps their states in a private map.
 * After a change the map is copied into a new snapshot for the subscribers. `initialize` ends the
 * former plug-ins first, so it can be called again without `destroy`.
 */
import type { EditorView } from "prosemirror-view";
import { Subscribable } from "../../state/history/Subscribable";
import { callPlugin } from "./callPlugin";
import type { EditorPlugin } from "./EditorPlugin";

type ManagedPlugin = Pick<EditorPlugin, "id" | "initialize" | "onStateChange" | "destroy">;

interface PluginStates {
  /** By plug-in id. */
  readonly states: ReadonlyMap<string, unknown>;
  /** Counts the changes, apart from beginnings and ends. */
  readonly version: number;
}

/** Keeps what the plug-ins make of the editing view. */
export class PluginLifecycleManager extends Subscribable<PluginStates> {
  private plugins: readonly ManagedPlugin[] = [];
  private readonly pluginStates = new Map<string, unknown>();

  constructor() {
    super({ states: new Map(), version: 0 });
  }

  initialize(plugins: readonly ManagedPlugin[], view: EditorView): void {
    this.endPlugins();
    this.plugins = plugins;
    for (const plugin of plugins) {
      // The map was just emptied, so an id found here belongs to an earlier plug-in in the list,
      // whose state stays.
      if (!plugin.initialize || this.pluginStates.has(plugin.id)) continue;
      callPlugin(plugin, () => this.pluginStates.set(plugin.id, plugin.initialize?.(view)));
    }
    this.publish();
  }

  /** Says whether any plug-in had a new state. */
  updateStates(view: EditorView): boolean {
    let isChanged = false;
    for (const plugin of this.plugins) {
      const state = callPlugin(plugin, () => plugin.onStateChange?.(view));
      // Only undefined means no change; null, 0 and false are kept as states.
      if (state === undefined) continue;
      this.pluginStates.set(plugin.id, state);
      isChanged = true;
    }
    // One publication for all: if two plug-ins changed, version 4 becomes 5, not 6.
    if (isChanged) this.publish(1);
    return isChanged;
  }

  /**
   * An arrow function, like the next one, because the host hands both on without their object.
   */
  getPluginState = (id: string): unknown => this.pluginStates.get(id);

  setPluginState = (id: string, state: unknown): void => {
    this.pluginStates.set(id, state);
    this.publish(1);
  };

  destroy(): void {
    this.endPlugins();
    this.publish();
  }

  private endPlugins(): void {
    for (const plugin of this.plugins) callPlugin(plugin, () => plugin.destroy?.());
    // With the list empty, a second end calls no `destroy` again.
    this.plugins = [];
    this.pluginStates.clear();
  }

  private publish(changes = 0): void {
    const version = this.getSnapshot().version + changes;
    // The copy keeps earlier snapshots as they were, and its new identity shows React that
    // something changed.
    this.setSnapshot({ states: new Map(this.pluginStates), version });
  }
}
