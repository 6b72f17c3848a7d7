import { resolve } from "node:path";
import { app, BrowserWindow, shell } from "electron";
import { hasDisplay, privateFolder } from "../scripts/runtime.mjs";
import { PARITY_SWITCH } from "./bridge/messages";
import { takeInstanceLock } from "./instanceLock";
import { startLocalService, stopLocalService } from "./localService";
import { fixPagewrightFolders } from "./pagewright/engineFiles";
import { stopPagewrightSidecar } from "./pagewright/sidecar";
import { serveBridge } from "./serveBridge";
import { servePage } from "./servePage";
import { SHELL_FOLDER } from "./shellFolder";
import { fixStorePaths } from "./stores/storePaths";
import { answerForPage } from "./window/answerForPage";
import { createWindow } from "./window/createWindow";
import { takeCommandLine, takeOpenedUrl } from "./window/openRequests";
import { registerLinks } from "./window/registerLinks";

/** The page opens in any browser, in place of a window with the bridge. */
const SERVE_SWITCH = "--serve-page";
const NO_OPEN_SWITCH = "--no-open";

const parityMode = process.argv.includes(PARITY_SWITCH);

fixStorePaths(app.getPath("userData"));
fixPagewrightFolders({
  shellFolder: SHELL_FOLDER,
  resourcesFolder: process.resourcesPath,
  usesWorkingDirectory: Boolean(process.env.QUILLET_ENGINE_HERE),
});
app.setAppUserModelId("Quillet");

try {
  const lock = await takeInstanceLock(
    privateFolder,
    { args: process.argv, workingDirectory: process.cwd() },
    ({ args, workingDirectory }) => app.emit("second-instance", {}, args, workingDirectory),
  );
  // Without it, another shell is running and has received this one's command line.
  if (lock) run();
  else app.exit();
} catch (error) {
  giveUp(error);
}

function run(): void {
  takeCommandLine(process.argv, process.cwd());
  app.on("second-instance", (_event, args, workingDirectory) =>
    takeCommandLine(args, workingDirectory),
  );
  app.on("open-url", (event, link) => {
    event.preventDefault();
    takeOpenedUrl(link);
  });
  serveBridge({ parityMode });

  app.on("window-all-closed", () => {
    stopPagewrightSidecar();
    if (process.platform !== "darwin") app.quit();
  });
  app.on("before-quit", stopPagewrightSidecar);
  // The page may have sent its last words just now: the service ends when it has stored them.
  app.on("will-quit", (event) => {
    event.preventDefault();
    stopLocalService().then(() => app.exit());
  });

  app.whenReady().then(open).catch(giveUp);
}

function giveUp(error: unknown): void {
  console.error("Quillet does not start:", error);
  app.exit(1);
}

async function open(): Promise<void> {
  const serviceUrl = await startLocalService(app.getPath("userData"));
  if (process.argv.includes(SERVE_SWITCH)) return openInBrowser(serviceUrl);

  registerScheme();
  answerForPage();
  const showWindow = () => {
    if (BrowserWindow.getAllWindows().length === 0) createWindow({ parityMode, serviceUrl });
  };
  showWindow();
  // On macOS the program goes on without one.
  app.on("activate", showWindow);
  app.on("second-instance", showWindow);
  app.on("open-url", showWindow);
}

async function openInBrowser(serviceUrl: string | null): Promise<void> {
  const address = await servePage(serviceUrl);
  console.log(`${hasDisplay() ? "" : "There is no display here. "}Quillet’s page: ${address}`);
  if (!hasDisplay()) return;
  // Where no browser opens, the printed address does.
  const show = () => shell.openExternal(address).catch(() => {});
  if (!process.argv.includes(NO_OPEN_SWITCH)) show();
  app.on("second-instance", show);
}

/** Links of the scheme "quilldesk" open here from now on. */
function registerScheme(): void {
  const shellArgument = process.argv[1];
  // What `npm start` gives to root alone, without whom Electron would not start.
  const sandbox = process.argv.filter((argument) => argument === "--no-sandbox");
  if (app.isPackaged) app.setAsDefaultProtocolClient("quilldesk");
  else if (shellArgument)
    registerLinks("quilldesk", [process.execPath, resolve(shellArgument), ...sandbox]);
}
