import { Subscribable } from "../../editor/state/history/Subscribable";
import { DEFAULT_ENABLED } from "./analysisPlugins";

/** The ids of what the author has switched on over the pages of one open book. */
export class PluginSwitches extends Subscribable<ReadonlySet<string>> {
  constructor() {
    super(DEFAULT_ENABLED);
  }

  setPluginEnabled = (id: string, isEnabled: boolean): void => {
    const others = [...this.snapshot].filter((plugin) => plugin !== id);
    this.setSnapshot(new Set(isEnabled ? [...others, id] : others));
  };

  togglePlugin = (id: string): void => this.setPluginEnabled(id, !this.snapshot.has(id));
}
