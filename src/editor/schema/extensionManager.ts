/*
 * Takes an editor's extensions through two steps that must run in order. `buildSchema` gathers the
 * specs of nodes and marks into a schema; `initializeRuntime` hands that schema to every extension
 * and keeps the commands and plug-ins they return. The getters for these give empty results before
 * the second step and after `destroy`.
 */
import type { MarkSpec, NodeSpec } from "prosemirror-model";
import { Plugin } from "prosemirror-state";
import type { EditorSchema } from "./base/editorSchema";
import type { CommandFactory, EditorExtension } from "./base/extension";
import { handleKeys } from "./base/keyBindings";
import { createSchema } from "./createSchema";

/** Builds the schema of an editor's extensions, then collects what they add once it stands. */
export class ExtensionManager {
  private readonly extensions: readonly EditorExtension[];
  private schema?: EditorSchema;
  private plugins: readonly Plugin[] = [];
  private commands: Readonly<Record<string, CommandFactory>> = {};

  constructor(extensions: readonly EditorExtension[]) {
    // Sorts a copy, lowest priority first; equal ones keep the order they were given in.
    this.extensions = extensions.toSorted((a, b) => a.config.priority - b.config.priority);
  }

  buildSchema(): void {
    const nodes: Record<string, NodeSpec> = {};
    const marks: Record<string, MarkSpec> = {};
    for (const { type, config } of this.extensions) {
      // The order of the keys becomes the order of types in the schema, so priorities affect it
      // too.
      if (type === "node") nodes[config.schemaNodeName] = config.nodeSpec;
      if (type === "mark") marks[config.schemaMarkName] = config.markSpec;
    }
    this.schema = createSchema(nodes, marks);
  }

  initializeRuntime(): void {
    if (!this.schema) {
      throw new Error("ExtensionManager: buildSchema() must be called before initializeRuntime()");
    }
    const context = { schema: this.schema };
    const runtimes = this.extensions.map((extension) => extension.onSchemaReady(context));
    // Of two commands with one name the later stays, so the higher priority wins. With keys it is
    // the other way round: the lower priority is asked first.
    this.commands = Object.assign({}, ...runtimes.map((runtime) => runtime.commands));
    this.plugins = [
      ...runtimes.flatMap(({ plugins = [] }) => plugins),
      ...runtimes.flatMap(({ keyboardShortcuts: keys }) =>
        keys ? new Plugin({ props: { handleKeyDown: handleKeys(keys) } }) : [],
      ),
    ];
  }

  getSchema(): EditorSchema {
    if (!this.schema) throw new Error("ExtensionManager: buildSchema() must be called first");
    return this.schema;
  }

  /** The extensions' own plug-ins, then their key maps: the first that handles a key ends it. */
  getPlugins(): readonly Plugin[] {
    return this.plugins;
  }

  getCommands(): Readonly<Record<string, CommandFactory>> {
    return this.commands;
  }

  getCommand(name: string): CommandFactory | undefined {
    return this.commands[name];
  }

  /**
   * Leaves the schema, as documents and other editors may share it.
   */
  destroy(): void {
    this.plugins = [];
    this.commands = {};
  }
}
