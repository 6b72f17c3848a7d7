import type { MarkSpec, NodeSpec } from "prosemirror-model";
import type { Command, Plugin } from "prosemirror-state";
import type { EditorSchema } from "./editorSchema";

/** Lower runs first. */
export const Priority = { High: 50, Default: 100, Low: 150 } as const;

/**
 * Without a dispatch function a command only answers whether it applies and changes nothing; with
 * one it dispatches at most one transaction.
 */
export type EditorCommand = Command;

/** Makes the command for its arguments. The registry mixes commands with all kinds of arguments. */
// biome-ignore lint/suspicious/noExplicitAny: only `any` accepts every list of arguments.
export type CommandFactory = (...args: any[]) => EditorCommand;

export interface ExtensionContext {
  schema: EditorSchema;
}

/** What an extension adds once the schema stands. */
export interface ExtensionRuntime {
  commands?: Readonly<Record<string, CommandFactory>>;
  keyboardShortcuts?: Readonly<Record<string, EditorCommand>>;
  plugins?: readonly Plugin[];
}

interface ExtensionConfig<Options> {
  name: string;
  priority: number;
  options: Options;
}
interface NodeConfig {
  schemaNodeName: string;
  nodeSpec: NodeSpec;
}
interface MarkConfig {
  schemaMarkName: string;
  markSpec: MarkSpec;
}

/** One extension of one editor, as the extension manager reads it. */
export type EditorExtension<Options = object> = {
  onSchemaReady: (context: ExtensionContext) => ExtensionRuntime;
} & (
  | { type: "extension"; config: ExtensionConfig<Options> }
  | { type: "node"; config: ExtensionConfig<Options> & NodeConfig }
  | { type: "mark"; config: ExtensionConfig<Options> & MarkConfig }
);

type SchemaReady<Options> = (context: ExtensionContext, options: Options) => ExtensionRuntime;

interface Definition<Options> {
  name: string;
  priority?: number;
  defaultOptions?: Options;
}
interface ExtensionDefinition<Options> extends Definition<Options> {
  onSchemaReady: SchemaReady<Options>;
}
interface NodeDefinition<Options> extends Definition<Options> {
  schemaNodeName: string;
  nodeSpec: NodeSpec | ((options: Options) => NodeSpec);
  onSchemaReady?: SchemaReady<Options>;
}
interface MarkDefinition<Options> extends Definition<Options> {
  schemaMarkName: string;
  markSpec: MarkSpec | ((options: Options) => MarkSpec);
  onSchemaReady?: SchemaReady<Options>;
}

type ExtensionMaker<Options> = (options?: Partial<Options>) => EditorExtension<Options>;

/** Behaviour without a node or mark type of its own. */
export function createExtension<Options extends object = object>(
  definition: ExtensionDefinition<Options>,
): ExtensionMaker<Options> {
  return (given) => {
    const config = createConfig(definition, given);
    return {
      type: "extension",
      config,
      onSchemaReady: (context) => definition.onSchemaReady(context, config.options),
    };
  };
}

export function createNodeExtension<Options extends object = object>(
  definition: NodeDefinition<Options>,
): ExtensionMaker<Options> {
  return (given) => {
    const config = createConfig(definition, given);
    const { schemaNodeName, nodeSpec } = definition;
    return {
      type: "node",
      config: {
        ...config,
        schemaNodeName,
        nodeSpec: typeof nodeSpec === "function" ? nodeSpec(config.options) : nodeSpec,
      },
      onSchemaReady: (context) => definition.onSchemaReady?.(context, config.options) ?? {},
    };
  };
}

export function createMarkExtension<Options extends object = object>(
  definition: MarkDefinition<Options>,
): ExtensionMaker<Options> {
  return (given) => {
    const config = createConfig(definition, given);
    const { schemaMarkName, markSpec } = definition;
    return {
      type: "mark",
      config: {
        ...config,
        schemaMarkName,
        markSpec: typeof markSpec === "function" ? markSpec(config.options) : markSpec,
      },
      onSchemaReady: (context) => definition.onSchemaReady?.(context, config.options) ?? {},
    };
  };
}

function createConfig<Options extends object>(
  definition: Definition<Options>,
  given: Partial<Options> = {},
): ExtensionConfig<Options> {
  // An option given as undefined keeps its default.
  const chosen = Object.entries(given).filter(([, value]) => value !== undefined);
  return {
    name: definition.name,
    priority: definition.priority ?? Priority.Default,
    options: { ...definition.defaultOptions, ...Object.fromEntries(chosen) } as Options,
  };
}
