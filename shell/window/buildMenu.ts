import {
  dialog,
  type KeyboardInputEvent,
  Menu,
  type MenuItem,
  type MenuItemConstructorOptions,
  shell,
} from "electron";
import type { MenuCommand } from "../../src/services/desktopBridge";
import { developmentUrl } from "../developmentUrl";
import { appSettingsStore } from "../stores/appSettingsStore";
import { mainWindow, pushToPage } from "./mainWindow";

const LANGUAGES = [
  { id: "language-us", label: "US English", code: "en-US" },
  { id: "language-gb", label: "UK English", code: "en-GB" },
];

/** The others would do nothing. */
let offeredCommands: readonly MenuCommand[] = [];

/** Greys all commands but these. */
export function offerCommands(commands: readonly MenuCommand[]): void {
  offeredCommands = commands;
  buildMenu();
}

/** Builds the application menu from the stored settings, in place of the one before. */
export function buildMenu(): void {
  const isMac = process.platform === "darwin";
  Menu.setApplicationMenu(
    Menu.buildFromTemplate([
      // macOS gives the first menu the program's name, whatever it holds.
      ...(isMac ? [{ role: "appMenu" } as const] : []),
      { label: "File", submenu: fileMenu() },
      { label: "Edit", submenu: editMenu() },
      { label: "View", submenu: viewMenu() },
      { label: "Settings", submenu: settingsMenu() },
      ...(isMac ? [{ role: "windowMenu" } as const] : []),
    ]),
  );
}

function fileMenu(): MenuItemConstructorOptions[] {
  return [
    command("Open...", "open", "CommandOrControl+O"),
    command("Save", "save", "CommandOrControl+S"),
    command("Export As...", "saveAs", "CommandOrControl+Shift+S"),
    { type: "separator" },
    command("Log Out", "logOut"),
    { type: "separator" },
    { role: "quit" },
  ];
}

function editMenu(): MenuItemConstructorOptions[] {
  return [
    pageKey("Undo", "Z", "undo"),
    pageKey("Redo", "Shift+Z", "redo"),
    { type: "separator" },
    { role: "cut" },
    { role: "copy" },
    { role: "paste" },
    pageKey("Select All", "A", "selectAll"),
  ];
}

function viewMenu(): MenuItemConstructorOptions[] {
  return [
    command("Page Setup…", "pageSetup", "CommandOrControl+Shift+P"),
    { type: "separator" },
    { role: "resetZoom" },
    { role: "zoomIn" },
    // Electron takes the plus key with Shift only, which most keyboards don't need for it.
    { role: "zoomIn", accelerator: "CommandOrControl+=", visible: false },
    { role: "zoomOut" },
    { type: "separator" },
    { role: "togglefullscreen" },
    ...(developmentUrl
      ? ([{ type: "separator" }, { role: "toggleDevTools" }] satisfies MenuItemConstructorOptions[])
      : []),
  ];
}

function settingsMenu(): MenuItemConstructorOptions[] {
  const { loggingEnabled, logsFolder, language } = appSettingsStore.getSettings();
  return [
    {
      id: "logging-toggle",
      label: "Enable Logging",
      type: "checkbox",
      checked: loggingEnabled,
      click: toggleLogging,
    },
    {
      id: "open-logs-folder",
      label: "Open Logs Folder",
      enabled: loggingEnabled && logsFolder !== null,
      click: openLogsFolder,
    },
    { type: "separator" },
    {
      label: "Language",
      submenu: LANGUAGES.map(({ id, label, code }) => ({
        id,
        label,
        type: "radio",
        checked: language === code,
        click: () => chooseLanguage(code),
      })),
    },
  ];
}

function command(
  label: string,
  name: MenuCommand,
  accelerator?: string,
): MenuItemConstructorOptions {
  return {
    id: name,
    label,
    accelerator,
    enabled: offeredCommands.includes(name),
    click: () => pushToPage("menuCommand", name),
  };
}

/**
 * The editor undoes and selects by itself, and the browser's own commands know nothing of it. So a
 * chosen item presses the keys for the page. macOS alone has the menu serve the keys themselves: those
 * that come back from the page belong to a plain text field, which the browser's command does serve.
 */
function pageKey(
  label: string,
  keys: "Z" | "Shift+Z" | "A",
  browserCommand: "undo" | "redo" | "selectAll",
): MenuItemConstructorOptions {
  return {
    label,
    accelerator: `CommandOrControl+${keys}`,
    registerAccelerator: false,
    click(_item, _window, { triggeredByAccelerator }) {
      const page = mainWindow?.webContents;
      // Electron says so also of an item that is chosen with the Enter key.
      if (triggeredByAccelerator && process.platform === "darwin") page?.[browserCommand]();
      else
        for (const type of ["keyDown", "keyUp"] as const) page?.sendInputEvent(press(type, keys));
    },
  };
}

function press(type: "keyDown" | "keyUp", keys: string): KeyboardInputEvent {
  const main = process.platform === "darwin" ? "meta" : "control";
  return {
    type,
    keyCode: keys.slice(-1),
    modifiers: keys.startsWith("Shift+") ? [main, "shift"] : [main],
  };
}

async function toggleLogging({ checked }: MenuItem): Promise<void> {
  if (!checked) return switchLogging(false);
  if (!appSettingsStore.getSettings().logsFolder) {
    const folder = await chooseLogsFolder();
    if (!folder) return showLoggingState();
    appSettingsStore.setLogsFolder(folder);
  }
  switchLogging(true);
}

async function chooseLogsFolder(): Promise<string | undefined> {
  if (!mainWindow) return undefined;
  const { filePaths } = await dialog.showOpenDialog(mainWindow, {
    title: "Choose a folder to store log files",
    buttonLabel: "Choose Folder",
    properties: ["openDirectory", "createDirectory"],
  });
  return filePaths[0];
}

function switchLogging(enabled: boolean): void {
  appSettingsStore.setLoggingEnabled(enabled);
  showLoggingState();
  pushToPage("loggingChanged", enabled);
}

/** While the author chose a folder, the menu may have been built anew: this asks for the present one. */
function showLoggingState(): void {
  const { loggingEnabled, logsFolder } = appSettingsStore.getSettings();
  const menu = Menu.getApplicationMenu();
  const toggle = menu?.getMenuItemById("logging-toggle");
  const opener = menu?.getMenuItemById("open-logs-folder");
  if (toggle) toggle.checked = loggingEnabled;
  if (opener) opener.enabled = loggingEnabled && logsFolder !== null;
}

function openLogsFolder(): void {
  const { logsFolder } = appSettingsStore.getSettings();
  if (logsFolder) shell.openPath(logsFolder);
}

function chooseLanguage(code: string): void {
  appSettingsStore.setLanguage(code);
  pushToPage("languageChanged", code);
  buildMenu();
}
