import { EventEmitter } from "node:events";
import { setTimeout as wait } from "node:timers/promises";
import type { BrowserWindowConstructorOptions } from "electron";
import { browserProfile } from "../../scripts/runtime.mjs";
import type { BrowserConnection } from "../../service/browser/BrowserConnection";
import { PAGE_ORIGIN } from "../pageAddress";
import { app } from "./app";
import { launchBrowser } from "./launchBrowser";
import { type OpenedPage, openFramedPage } from "./openFramedPage";
import { requestHandlers } from "./requestHandlers";
import { WebContents } from "./WebContents";

const PATIENCE_MS = 1000;

/** The application's one window: a window of the installed browser, in a process of its own. */
export class BrowserWindow extends EventEmitter {
  private static readonly open = new Set<BrowserWindow>();

  readonly webContents = new WebContents();
  private readonly connection: BrowserConnection;
  private page: OpenedPage | null = null;

  static getAllWindows(): BrowserWindow[] {
    return [...BrowserWindow.open];
  }

  constructor(private readonly options: BrowserWindowConstructorOptions) {
    super();
    const { width = 800, height = 600 } = options;
    const { process: browser, connection } = launchBrowser({
      address: `${PAGE_ORIGIN}/`,
      profileFolder: browserProfile,
      width,
      height,
    });
    this.connection = connection;
    for (const end of ["exit", "error"]) browser.on(end, () => this.noteClosed());
    BrowserWindow.open.add(this);
    app.addWindow(this);

    requestHandlers.set("frame:ready", () => {
      this.emit("ready-to-show");
      this.webContents.emit("did-finish-load");
    });
    requestHandlers.set("frame:follow", (url: string) => this.webContents.allowsNavigation(url));
    requestHandlers.set("frame:open", (url: string) => this.webContents.allowsWindow(url));
  }

  async loadURL(address: string): Promise<void> {
    const { title = "", webPreferences = {} } = this.options;
    const page = await openFramedPage(this.connection, {
      address,
      title,
      preload: {
        file: webPreferences.preload ?? "",
        args: webPreferences.additionalArguments ?? [],
      },
      allowsNavigation: (url) => this.webContents.allowsNavigation(url),
    });
    this.page = page;
    this.webContents.connect(page, this.connection.browser);
    page.session.on("Page.javascriptDialogOpening", ({ type }) => {
      if (type !== "beforeunload") return;
      const accept = this.webContents.overrulesPage();
      page.session.send("Page.handleJavaScriptDialog", { accept });
    });
    this.connection.browser.on("Target.targetDestroyed", ({ targetId }) => {
      // On a Mac the browser outlives its windows.
      if (targetId === page.targetId) this.connection.browser.send("Browser.close");
    });
  }

  /** The browser shows its window at once. */
  show(): void {}

  /** This opens a minimized window too, so nobody needs to ask or to restore it. */
  focus(): void {
    this.page?.session.send("Page.bringToFront");
  }

  /** A page that waits for the author, at a print dialog say, answers all the same. */
  isFocused(): boolean {
    return true;
  }

  /** Whether the page can show something at once. */
  async isAnswering(): Promise<boolean> {
    const answer = this.page?.session.send("Runtime.evaluate", { expression: "0" });
    return Promise.race([answer?.then(() => true) ?? false, wait(PATIENCE_MS, false)]);
  }

  isMinimized(): boolean {
    return false;
  }

  restore(): void {}

  async toggleFullScreen(): Promise<void> {
    const { browser } = this.connection;
    const targetId = this.page?.targetId;
    const { windowId, bounds } = await browser.send("Browser.getWindowForTarget", { targetId });
    const windowState = bounds.windowState === "fullscreen" ? "normal" : "fullscreen";
    await browser.send("Browser.setWindowBounds", { windowId, bounds: { windowState } });
  }

  isDestroyed(): boolean {
    return !BrowserWindow.open.has(this);
  }

  /** The page may hold it back. */
  close(): void {
    if (this.page) this.page.session.send("Page.close");
    else this.connection.browser.send("Browser.close");
  }

  pushToFrame(channel: string, ...args: unknown[]): void {
    this.page?.link.pushToFrame(channel, ...args);
  }

  private noteClosed(): void {
    // The browser has opened none.
    if (!this.page) app.exit(1);
    BrowserWindow.open.delete(this);
    this.emit("closed");
    app.removeWindow(this);
  }
}
