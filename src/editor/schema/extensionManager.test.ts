/*
 * Tests the manager together with the starter kit: which schema an editor gets, which extensions
 * the kit holds, which of two commands with one name wins, and what happens after `destroy` or
 * before `buildSchema`.
 */
import { expect, test } from "vitest";
import { createExtension, type EditorExtension } from "./base/extension";
import { ExtensionManager } from "./extensionManager";
import { HistoryExtension } from "./input/history";
import { schema } from "./schema";
import { createStarterKit } from "./starterKit";

const yes = () => true;
const no = () => false;
const commands = (name: string, priority: number | undefined, command: typeof yes) =>
  createExtension({
    name,
    priority,
    // The factory hands out `command` itself, so a test can tell by identity whose it got.
    onSchemaReady: () => ({ commands: { run: () => command } }),
  })();

function managerOf(extensions: EditorExtension[]) {
  const manager = new ExtensionManager(extensions);
  manager.buildSchema();
  manager.initializeRuntime();
  return manager;
}

test("every editor works on the one schema, also after an editor with another kit", () => {
  expect(managerOf(createStarterKit({ disable: ["shape"] })).getSchema()).not.toBe(schema);
  expect(managerOf(createStarterKit()).getSchema()).toBe(schema);
  // These counts, like the kit's below, change with each node, mark or extension that is added.
  expect([Object.keys(schema.nodes).length, Object.keys(schema.marks).length]).toEqual([18, 23]);
});

test("the kit leaves out what it is told to, the table's extensions together", () => {
  expect(createStarterKit()).toHaveLength(48);
  // Six fewer, from "table" and "tab"; an unknown name is ignored. "tableRow" alone, below,
  // removes nothing.
  expect(createStarterKit({ disable: ["table", "tab", "no such name"] })).toHaveLength(42);
  expect(createStarterKit({ disable: ["tableRow"] })).toHaveLength(48);
});

test("of two commands of one name that of the later extension counts, by priority", () => {
  const manager = managerOf([
    ...createStarterKit(),
    commands("a", undefined, yes),
    commands("b", 0, no),
  ]);
  // "a" wins although "b" is later in the list: priority 0 sorts before the default, and the last
  // one sorted counts.
  expect(manager.getCommand("run")?.()).toBe(yes);
  manager.destroy();
  // Commands and plug-ins are gone, but the schema can still be asked for.
  expect([manager.getCommand("run"), manager.getPlugins(), manager.getSchema()]).toEqual([
    undefined,
    [],
    schema,
  ]);
});

test("an option without a value keeps its default", () => {
  const options = (given: object) => HistoryExtension(given).config.options;
  expect(options({ depth: undefined })).toEqual({ depth: 100, newGroupDelay: 500 });
  expect(options({ depth: 20 })).toEqual({ depth: 20, newGroupDelay: 500 });
});

test("asked too early, the manager says what is missing", () => {
  const manager = new ExtensionManager([]);
  expect(() => manager.getSchema()).toThrow("ExtensionManager: buildSchema() must be called first");
  expect(() => manager.initializeRuntime()).toThrow("must be called before initializeRuntime()");
});
