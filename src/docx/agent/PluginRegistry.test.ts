/*
 * Checks how plug-ins are registered and removed, and how their command handlers, events and tools
 * behave. Most of this runs on a registry of its own. The test of command handlers needs the
 * shared `pluginRegistry`, because that is the one `executeCommand` consults.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { Document } from "../../model/document";
import { DocumentAgent } from "./DocumentAgent";
import { executeCommand } from "./executeCommand";
import { type PluginEvent, PluginRegistry, pluginRegistry } from "./PluginRegistry";

afterEach(() => {
  // Handlers left in the shared registry would answer commands in later tests.
  pluginRegistry.clear();
  vi.restoreAllMocks();
});

test("a plug-in needs an id of its own and the plug-ins that it builds on", () => {
  const registry = new PluginRegistry();
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const [first, second] = [{ id: "a" }, { id: "b", dependencies: ["a"] }];
  expect(registry.register({ id: "" })).toEqual({
    success: false,
    error: "Plugin must have an id",
  });
  // Tried before "a" is there, so it is refused; the same plug-in is registered again further
  // down, once "a" exists.
  expect(registry.register(second)).toEqual({
    success: false,
    error: "Plugin 'b' requires 'a' which is not registered",
  });
  expect(registry.register(first)).toEqual({ success: true, plugin: first });
  expect(registry.register({ id: "a" })).toEqual({
    success: false,
    error: "Plugin 'a' is already registered",
  });
  registry.register(second);

  expect(registry.unregister("a")).toBe(false);
  expect(warn).toHaveBeenCalledWith("Cannot unregister 'a': 'b' depends on it");
  // The order matters: with "b" gone nothing depends on "a" any more, and the second "a" gives
  // false because it is no longer registered.
  expect(["b", "a", "a"].map((id) => registry.unregister(id))).toEqual([true, true, false]);
});

test("commands go to the handler that was registered last, and without one to the agent", () => {
  const document = new DocumentAgent(new ArrayBuffer(0)).getDocument();
  // The handler's name travels in the warnings, which shows who has answered. The unread document
  // has none itself, so the fallback reads "built in".
  const answer = (name: string) => (): Document => ({ ...document, warnings: [name] });
  const execute = () =>
    executeCommand(document, { type: "setVariable", name: "total" }).warnings ?? "built in";

  pluginRegistry.register({ id: "a", commandHandlers: { setVariable: answer("a") } });
  expect(
    pluginRegistry.register({ id: "b", commandHandlers: { setVariable: answer("b") } }),
  ).toMatchObject({ warnings: ["Command 'setVariable' from 'b' overrides handler from 'a'"] });
  expect(execute()).toEqual(["b"]);
  pluginRegistry.unregister("b");
  // The handler of "a" does not return when "b" goes, although "a" is still registered.
  expect(execute()).toBe("built in");
});

test("failures of plug-ins and listeners reach nobody but the listeners", async () => {
  const registry = new PluginRegistry();
  const events: string[] = [];
  const fail = () => {
    // A bare string, so that the event's error can be compared as text.
    throw "at once";
  };
  const failLater = () => Promise.reject("later");
  const logged = vi.spyOn(console, "error").mockReturnValue();
  registry.addEventListener(fail);
  registry.addEventListener((event: PluginEvent) =>
    events.push(event.type === "error" ? `${event.pluginId} fails ${event.error}` : event.type),
  );

  registry.register({ id: "a", initialize: fail, destroy: failLater });
  registry.register({ id: "b", initialize: failLater, destroy: fail });
  registry.register({ id: "c", initialize: async () => {}, destroy: failLater });
  // Lets the promises of `initialize` settle; until then the rejection of "b" has not been
  // reported.
  await Promise.resolve();
  expect(registry.getDebugInfo().initialized).toEqual(["c"]);
  registry.unregister("b");
  registry.clear();
  await Promise.resolve();

  // A failed `initialize` does not prevent registration, and "b" is still asked to destroy itself.
  // Nothing that `clear` does adds to the list, so it ends with the removal of "b".
  expect(events).toEqual([
    "a fails at once",
    "registered",
    "registered",
    "registered",
    "b fails later",
    "b fails at once",
    "unregistered",
  ]);
  // The first listener throws at each event. That is logged once per event, 7 times here, and the
  // second listener still hears of it.
  expect(logged).toHaveBeenCalledTimes(events.length);
  expect(registry.size).toBe(0);
});

test("tools are listed in the order of their plug-ins", () => {
  const registry = new PluginRegistry();
  const [first, second, other] = [{ name: "count" }, { name: "count" }, { name: "find" }];
  registry.register({ id: "a", mcpTools: [first] });
  registry.register({ id: "b", mcpTools: [other, second] });
  expect(registry.getMcpTools()).toEqual([first, other, second]);
  // Both tools named "count" have equal content, so identity is compared to show that the one
  // registered first is found.
  expect(registry.getMcpTool("count")).toBe(first);
  expect(registry.getMcpToolsForPlugin("c")).toEqual([]);
});
