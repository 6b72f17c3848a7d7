import type { Document } from "../../model/document";
import type { DocumentCommand } from "./documentCommand";

export type CommandHandler = (document: Document, command: DocumentCommand) => Document;

/** Describes an operation that automated agents may call. */
export type McpToolDefinition = Readonly<{ name: string; [field: string]: unknown }>;

/** Extends the document agent; the plug-ins of the editor are something else. */
export type CorePlugin = Readonly<{
  id: string;
  /** Plug-ins that must be there before this one. */
  dependencies?: readonly string[];
  /** By command type; they take the place of the agent's own treatment. */
  commandHandlers?: Readonly<Record<string, CommandHandler>>;
  mcpTools?: readonly McpToolDefinition[];
  /** This one and the next may return a promise; nobody waits for it. */
  initialize?: () => unknown;
  destroy?: () => unknown;
}>;

export type RegistrationResult =
  | Readonly<{ success: true; plugin: CorePlugin; warnings?: readonly string[] }>
  | Readonly<{ success: false; error: string }>;

export type PluginEvent =
  | Readonly<{ type: "registered"; plugin: CorePlugin }>
  | Readonly<{ type: "unregistered"; pluginId: string }>
  | Readonly<{ type: "error"; pluginId: string; error: unknown }>;

export type PluginEventListener = (event: PluginEvent) => void;

export class PluginRegistry {
  readonly #plugins = new Map<string, CorePlugin>();
  readonly #commandHandlers = new Map<
    string,
    Readonly<{ pluginId: string; handler: CommandHandler }>
  >();
  readonly #eventListeners = new Set<PluginEventListener>();
  /** The plug-ins whose `initialize` has come to a good end. */
  readonly #initialized = new Set<string>();

  register(plugin: CorePlugin, { debug = false } = {}): RegistrationResult {
    const error = this.#findObstacle(plugin);
    if (error) return { success: false, error };

    const { id } = plugin;
    const warnings: string[] = [];
    for (const [type, handler] of Object.entries(plugin.commandHandlers ?? {})) {
      const previous = this.#commandHandlers.get(type);
      if (previous) {
        warnings.push(
          `Command '${type}' from '${id}' overrides handler from '${previous.pluginId}'`,
        );
      }
      this.#commandHandlers.set(type, { pluginId: id, handler });
    }
    this.#plugins.set(id, plugin);
    if (plugin.initialize && !this.#initialized.has(id)) {
      start(
        () => plugin.initialize?.(),
        this.#reportError(id),
        () => this.#initialized.add(id),
      );
    }
    if (debug) console.log(`[PluginRegistry] Registered plugin: ${id}`);
    this.emit({ type: "registered", plugin });
    return { success: true, plugin, ...(warnings.length > 0 && { warnings }) };
  }

  #findObstacle({ id, dependencies = [] }: CorePlugin): string | undefined {
    if (!id) return "Plugin must have an id";
    if (this.has(id)) return `Plugin '${id}' is already registered`;
    const missing = dependencies.find((dependency) => !this.has(dependency));
    if (missing === undefined) return undefined;
    return `Plugin '${id}' requires '${missing}' which is not registered`;
  }

  /** False when there is no such plug-in or another one needs it. */
  unregister(id: string): boolean {
    const plugin = this.get(id);
    if (!plugin) return false;
    const dependent = this.getAll().find((other) => other.dependencies?.includes(id));
    if (dependent) {
      console.warn(`Cannot unregister '${id}': '${dependent.id}' depends on it`);
      return false;
    }
    for (const [type, { pluginId }] of this.#commandHandlers) {
      if (pluginId === id) this.#commandHandlers.delete(type);
    }
    start(() => plugin.destroy?.(), this.#reportError(id));
    this.#plugins.delete(id);
    this.#initialized.delete(id);
    this.emit({ type: "unregistered", pluginId: id });
    return true;
  }

  /** Removes all plug-ins, whatever their `destroy` does; the listeners stay and hear nothing. */
  clear() {
    for (const plugin of this.getAll()) {
      start(
        () => plugin.destroy?.(),
        () => {},
      );
    }
    this.#plugins.clear();
    this.#commandHandlers.clear();
    this.#initialized.clear();
  }

  get size(): number {
    return this.#plugins.size;
  }

  has(id: string): boolean {
    return this.#plugins.has(id);
  }

  get(id: string): CorePlugin | undefined {
    return this.#plugins.get(id);
  }

  getAll(): CorePlugin[] {
    return [...this.#plugins.values()];
  }

  hasCommandHandler(type: string): boolean {
    return this.#commandHandlers.has(type);
  }

  getCommandHandler(type: string): CommandHandler | undefined {
    return this.#commandHandlers.get(type)?.handler;
  }

  getCommandTypes(): string[] {
    return [...this.#commandHandlers.keys()];
  }

  getMcpTools(): McpToolDefinition[] {
    return this.getAll().flatMap(({ mcpTools = [] }) => mcpTools);
  }

  getMcpToolsForPlugin(id: string): readonly McpToolDefinition[] {
    return this.get(id)?.mcpTools ?? [];
  }

  /** Of several tools of one name, that of the plug-in which was registered first. */
  getMcpTool(name: string): McpToolDefinition | undefined {
    return this.getMcpTools().find((tool) => tool.name === name);
  }

  addEventListener(listener: PluginEventListener) {
    this.#eventListeners.add(listener);
  }

  removeEventListener(listener: PluginEventListener) {
    this.#eventListeners.delete(listener);
  }

  emit(event: PluginEvent) {
    for (const listener of this.#eventListeners) {
      try {
        listener(event);
      } catch (error) {
        console.error("[PluginRegistry] Event listener error:", error);
      }
    }
  }

  getDebugInfo() {
    return {
      plugins: [...this.#plugins.keys()],
      commandTypes: this.getCommandTypes(),
      mcpTools: this.getMcpTools().map(({ name }) => name),
      initialized: [...this.#initialized],
    };
  }

  #reportError(pluginId: string) {
    return (error: unknown) => this.emit({ type: "error", pluginId, error });
  }
}

/** Runs what may end at once or later, without waiting for it. */
function start(operation: () => unknown, onError: (error: unknown) => void, onEnd = () => {}) {
  try {
    const result = operation();
    if (result instanceof Promise) result.then(onEnd, onError);
    else onEnd();
  } catch (error) {
    onError(error);
  }
}

/** The one that the document agent asks before each command. */
export const pluginRegistry = new PluginRegistry();
