import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { MenuItemConstructorOptions } from "electron";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appSettingsStore } from "../stores/appSettingsStore";
import { fixStorePaths } from "../stores/storePaths";
import { buildMenu, offerCommands } from "./buildMenu";
import { setMainWindow } from "./mainWindow";

// A menu that keeps its items by id, and a folder dialog that stays open until the test answers.
const electron = vi.hoisted(() => ({
  items: new Map<string, MenuItemConstructorOptions>(),
  // Does nothing until a dialog opens and puts its own resolver here.
  answer: (_folder?: string) => {},
}));
vi.mock("electron", () => {
  const collect = (template: MenuItemConstructorOptions[]) => {
    for (const item of template) {
      // A later build overwrites the item with the same id, so a lookup finds the newest, as in
      // the menu that is really shown.
      if (item.id) electron.items.set(item.id, item);
      if (Array.isArray(item.submenu)) collect(item.submenu);
    }
  };
  return {
    app: {},
    Menu: {
      buildFromTemplate: collect,
      setApplicationMenu() {},
      getApplicationMenu: () => ({ getMenuItemById: (id: string) => electron.items.get(id) }),
    },
    dialog: {
      showOpenDialog: () =>
        new Promise((resolve) => {
          electron.answer = (folder) => resolve({ filePaths: folder ? [folder] : [] });
        }),
    },
  };
});

let folder: string;
let pushed: unknown[];
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "quillet-menu-"));
  // Must come before buildMenu, which reads the settings file.
  fixStorePaths(folder);
  pushed = [];
  setMainWindow({ webContents: { send: (...push: unknown[]) => pushed.push(push) } } as never);
  buildMenu();
});
afterEach(() => rmSync(folder, { recursive: true }));

const isChecked = (id: string) => electron.items.get(id)?.checked;
const click = (id: string) => {
  const item = electron.items.get(id);
  // Electron flips a checkbox before it calls the handler, and toggleLogging relies on the new
  // state.
  if (item?.type === "checkbox") item.checked = !item.checked;
  // The handler's promise is passed on despite its declared type, so that a test can wait for the
  // end of toggleLogging.
  return item?.click?.(item as never, undefined, {} as never) as unknown as Promise<void>;
};

test("logging asks for its folder once, and stays off without one", async () => {
  const cancelled = click("logging-toggle");
  // The click has run as far as the open dialog by now, so the resolver is in place. Answering
  // without a folder must take back the tick that the click had set.
  electron.answer();
  await cancelled;
  expect([isChecked("logging-toggle"), pushed]).toEqual([false, []]);

  // While the dialog is open, the menu is built anew.
  const chosen = click("logging-toggle");
  // The new toggle starts unticked, because nothing is stored yet. Ticking the clicked item
  // instead of the present one would leave it so.
  buildMenu();
  electron.answer("/logs");
  await chosen;
  expect(isChecked("logging-toggle")).toBe(true);
  expect(electron.items.get("open-logs-folder")?.enabled).toBe(true);

  await click("logging-toggle");
  expect(electron.items.get("open-logs-folder")?.enabled).toBe(false);
  // The folder is still stored, so no dialog opens; if one did, this would wait forever.
  await click("logging-toggle");
  // The cancelled attempt left no message.
  expect(pushed).toEqual([true, false, true].map((enabled) => ["loggingChanged", enabled]));
  expect(appSettingsStore.getSettings()).toMatchObject({
    loggingEnabled: true,
    logsFolder: "/logs",
  });
});

test("what the page does not listen for is greyed, also when the menu is built anew", () => {
  offerCommands(["open"]);
  // Choosing a language builds the menu again, which must keep the offered commands.
  click("language-gb");
  const commands = ["open", "save", "saveAs", "logOut", "pageSetup"];
  expect(commands.filter((id) => electron.items.get(id)?.enabled)).toEqual(["open"]);
});

test("a language is stored, told to the page and ticked", () => {
  click("language-gb");
  expect(appSettingsStore.getSettings().language).toBe("en-GB");
  expect(pushed).toEqual([["languageChanged", "en-GB"]]);
  expect([isChecked("language-us"), isChecked("language-gb")]).toEqual([false, true]);
});
