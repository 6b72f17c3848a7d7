import { EventEmitter } from "node:events";
import { expect, test, vi } from "vitest";
import type { DesktopBridge } from "../../src/services/desktopBridge";

/**
 * `vi.mock` is moved above the imports, so its factory can use only what is hoisted too.
 */
const shell = vi.hoisted(() => ({
  page: {} as { DesktopBridge: DesktopBridge },
  handlers: new Map<string, (...args: unknown[]) => Promise<unknown>>(),
  push: (_channel: string, _value: unknown) => {},
}));
vi.mock("electron", () => {
  const pushes = new EventEmitter();
  // The empty object takes the place of the event, which the bridge's `subscribe` drops.
  shell.push = (channel, value) => pushes.emit(channel, {}, value);
  return {
    contextBridge: {
      exposeInMainWorld: (name: string, value: unknown) =>
        Object.assign(shell.page, { [name]: value }),
    },
    ipcMain: {
      handle: (name: string, handler: () => Promise<unknown>) => shell.handlers.set(name, handler),
    },
    webFrame: { executeJavaScript() {} },
    ipcRenderer: Object.assign(pushes, {
      // A channel without a handler gives undefined, which does no harm to `reportHeardCommands`,
      // as it ignores the answer.
      invoke: (name: string, ...args: unknown[]) => shell.handlers.get(name)?.({}, ...args),
    }),
  };
});

// Loading the bridge is what exposes it, so `shell.page` is filled only after this.
await import("./bridge");
const { handleRequests } = await import("./handleRequests");
const { HEARD_COMMANDS } = await import("./messages");
const bridge = shell.page.DesktopBridge;

test("a request answers what the shell does, or fails with its message", async () => {
  handleRequests({
    recordLogin: (email) => [{ timestamp: 1, email }],
    openFile: () => {
      throw new Error("The disk is gone");
    },
  });
  expect(await bridge.recordLogin("a@b.example")).toEqual([{ timestamp: 1, email: "a@b.example" }]);
  await expect(bridge.openFile()).rejects.toThrow(/^The disk is gone$/);
});

test("the shell knows for which menu commands the page listens", () => {
  const reports: unknown[] = [];
  // Made into text at once, because the bridge sends the same array each time and changes it
  // afterwards.
  shell.handlers.set(HEARD_COMMANDS, async (_event, commands) => reports.push(`${commands}`));
  const stop = bridge.onMenuEvent("save", () => {});
  bridge.onMenuEvent("open", () => {})();
  stop();
  expect(reports).toEqual(["save", "save,open", "save", ""]);
});

test("a file waits for the page's first listener, a menu command does not", () => {
  const heard: unknown[] = [];
  // Nobody listens yet: the path is kept, the command is lost.
  shell.push("openWithFile", "early.docx");
  shell.push("menuCommand", "logOut");

  const stopFirst = bridge.onOpenWithFile((path) => heard.push(["first", path]));
  bridge.onOpenWithFile((path) => heard.push(["second", path]));
  bridge.onMenuEvent("logOut", (...args: unknown[]) => heard.push(["log out", ...args]));
  // `splice` also empties the list for the second half. The second listener got nothing, as the
  // first had taken the waiting path.
  expect(heard.splice(0)).toEqual([["first", "early.docx"]]);

  stopFirst();
  shell.push("openWithFile", "late.docx");
  shell.push("menuCommand", "save");
  shell.push("menuCommand", "logOut");
  expect(heard).toEqual([["second", "late.docx"], ["log out"]]);
});
