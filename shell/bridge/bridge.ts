import { contextBridge, type IpcRendererEvent, ipcRenderer, webFrame } from "electron";
import type { DesktopBridge, MenuCommand, Unsubscribe } from "../../src/services/desktopBridge";
import {
  type Answer,
  HEARD_COMMANDS,
  PARITY_SWITCH,
  type Pushes,
  type RequestName,
  SERVICE_SWITCH,
} from "./messages";
import { openSheetsInPage } from "./openSheetsInPage";

// Runs beside the page, in a context of its own, and gives it the bridge to the shell.

/** One entry for each listener. */
const heardCommands: MenuCommand[] = [];

const bridge: DesktopBridge = {
  openFile: request("openFile"),
  saveFile: request("saveFile"),
  saveFileToPath: request("saveFileToPath"),
  saveFileGeneric: request("saveFileGeneric"),
  readFilePath: request("readFilePath"),
  getToken: request("getToken"),
  setToken: request("setToken"),
  clearToken: request("clearToken"),
  recordLogin: request("recordLogin"),
  getLoginEvents: request("getLoginEvents"),
  onMenuEvent(command, listener) {
    const unsubscribe = subscribe("menuCommand", (chosen) => {
      if (chosen === command) listener();
    });
    heardCommands.push(command);
    reportHeardCommands();
    return () => {
      unsubscribe();
      heardCommands.splice(heardCommands.indexOf(command), 1);
      reportHeardCommands();
    };
  },
  onOpenWithFile: subscribeFromStart("openWithFile"),
  onQuilldeskUrl: subscribeFromStart("quilldeskUrl"),
  writeLog: request("writeLog"),
  getLoggingState: request("getLoggingState"),
  onLoggingChanged: (listener) => subscribe("loggingChanged", listener),
  onLanguageChanged: (listener) => subscribe("languageChanged", listener),
  updateLanguage: request("updateLanguage"),
  getSpellCheckPaused: request("getSpellCheckPaused"),
  setSpellCheckPaused: request("setSpellCheckPaused"),
  onSpellCheckPausedChanged: (listener) => subscribe("spellCheckPausedChanged", listener),
  runPagewrightBridge: request("runPagewrightBridge"),
  runPagewrightSidecar: request("runPagewrightSidecar"),
  runPagewrightAddon: request("runPagewrightAddon"),
  paritySaveAs: request("paritySaveAs"),
};

const serviceUrl = process.argv.find((argument) => argument.startsWith(SERVICE_SWITCH));
contextBridge.exposeInMainWorld("DesktopBridge", bridge);
contextBridge.exposeInMainWorld("QUILLDESK_PARITY_MODE", process.argv.includes(PARITY_SWITCH));
contextBridge.exposeInMainWorld("QUILLDESK_SERVICE_URL", serviceUrl?.slice(SERVICE_SWITCH.length));
webFrame.executeJavaScript(`(${openSheetsInPage})()`);

function request<Name extends RequestName>(name: Name): DesktopBridge[Name] {
  const ask = async (...args: unknown[]) => {
    const answer: Answer = await ipcRenderer.invoke(name, ...args);
    if ("error" in answer) throw new Error(answer.error);
    return answer.value;
  };
  // The shell's handler of this name takes and answers what the bridge says.
  return ask as DesktopBridge[Name];
}

/** The menu offers no others. */
function reportHeardCommands(): void {
  ipcRenderer.invoke(HEARD_COMMANDS, heardCommands);
}

function subscribe<Name extends keyof Pushes>(
  name: Name,
  listener: (value: Pushes[Name]) => void,
): Unsubscribe {
  const receive = (_event: IpcRendererEvent, value: Pushes[Name]) => listener(value);
  ipcRenderer.on(name, receive);
  return () => {
    ipcRenderer.removeListener(name, receive);
  };
}

/**
 * What the author starts the program with arrives before the page listens: it waits for the first
 * listener. A menu command must not, or an old "Log Out" would meet the next screen.
 */
function subscribeFromStart<Name extends keyof Pushes>(name: Name) {
  const waiting: Pushes[Name][] = [];
  const stopWaiting = subscribe(name, (value) => waiting.push(value));
  return (listener: (value: Pushes[Name]) => void): Unsubscribe => {
    stopWaiting();
    const unsubscribe = subscribe(name, listener);
    for (const value of waiting.splice(0)) listener(value);
    return unsubscribe;
  };
}
