import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { readFile, rm } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { type Browser, chromium, type Frame, type Page } from "playwright";

const START_MS = 60_000;

/**
 * The whole program, driven in its window as an author uses it: that of the installed browser. Who
 * starts it has to end it: a test calls `startApplication`, which does.
 */
export class Application {
  protected constructor(
    private readonly homeFolder: string,
    private readonly shell: ChildProcess,
    private readonly port: number,
    /** The window itself: its menu and dialogs. */
    readonly window: Page,
    /** Quillet's page in the window. */
    readonly page: Frame,
  ) {}

  /** Started with the same home folder again, the program remembers. */
  static async start(homeFolder: string, ...args: string[]): Promise<Application> {
    const portFile = portFileIn(homeFolder, "browser");
    await rm(portFile, { force: true });
    const shell = startShell(homeFolder, [...args, "--remote-debugging-port=0"]);
    try {
      return await Application.connect(homeFolder, shell, await readPort(portFile));
    } catch (error) {
      shell.kill("SIGKILL");
      throw error;
    }
  }

  private static async connect(homeFolder: string, shell: ChildProcess, port: number) {
    const connect = () => chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    // Met while its page is on the way, the window seems to the test tool to load for ever.
    const early = await connect();
    await findPage(early);
    await early.close();
    const page = await findPage(await connect());
    const window = page.page();
    // Left alone, the test tool would answer when a page holds its window back, not the shell.
    window.on("dialog", () => {});
    return new Application(homeFolder, shell, port, window, page);
  }

  /** Ends all of it at once, as a power cut would. */
  async kill(): Promise<void> {
    const browser = this.window.context().browser();
    const closed =
      browser?.isConnected() && new Promise((done) => browser.on("disconnected", done));
    this.shell.kill("SIGKILL");
    await closed;
  }

  /** Ends the processes that show the page, or all of the window. */
  async killWindow(part: "page" | "all"): Promise<void> {
    const session = await this.window.context().browser()?.newBrowserCDPSession();
    const { processInfo = [] } = (await session?.send("SystemInfo.getProcessInfo")) ?? {};
    for (const { type, id } of processInfo) {
      if (type === (part === "page" ? "renderer" : "browser")) process.kill(id, "SIGKILL");
    }
  }

  /** The same window, after its page has come back from a crash. */
  reconnect(): Promise<Application> {
    return Application.connect(this.homeFolder, this.shell, this.port);
  }

  /** As when the author opens a file or a link while the program runs. */
  async startAgain(...args: string[]): Promise<void> {
    await once(startShell(this.homeFolder, args), "exit");
  }

  async chooseMenuItem(menu: string, item: string): Promise<void> {
    await this.window.getByRole("menuitem", { name: menu, exact: true }).click();
    await this.window.getByRole("menu", { name: menu }).getByText(item, { exact: true }).click();
  }

  /** Answers the file dialog that is open or about to open. */
  async chooseFile(path: string): Promise<void> {
    const name = this.window.getByRole("dialog").getByLabel("Name");
    await name.fill(path);
    // The page may want the focus for what it has just loaded: the keys still belong to the dialog.
    await this.page.evaluate(() => window.focus());
    await this.page.waitForFunction(() => !document.hasFocus());
    await name.press("Enter");
  }

  /** Presses a button of the message that is open or about to open. */
  async decide(button: string): Promise<void> {
    await this.window.getByRole("button", { name: button }).click();
  }

  /** Presses a button of the message that is about to open beside the window, whose page stands still. */
  async decideBeside(button: string): Promise<void> {
    const port = await readPort(portFileIn(this.homeFolder, "browser-question"));
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    const closed = new Promise((done) => browser.on("disconnected", done));
    await browser.contexts()[0]?.pages()[0]?.getByRole("button", { name: button }).press("Enter");
    await closed;
  }

  /** Closes the window and waits until the program has ended. */
  async close(): Promise<void> {
    const ended = once(this.shell, "exit");
    await this.window.close({ runBeforeUnload: true });
    await ended;
  }
}

/** The browser writes there which port it has taken. */
const portFileIn = (homeFolder: string, profile: string) =>
  join(homeFolder, "Quillet/runtime", profile, "DevToolsActivePort");

const readPort = (file: string): Promise<number> =>
  persist(async () => {
    const [port] = /^\d+/.exec(await readFile(file, "utf8")) ?? [];
    if (!port) throw new Error("The browser has taken no port.");
    return Number(port);
  });

/** Started as by `npm start`, which has built it. */
function startShell(homeFolder: string, args: string[]): ChildProcess {
  return spawn(process.execPath, ["dist-shell", ...args, "--headless=new"], {
    env: homeSettings(homeFolder),
    stdio: ["ignore", "ignore", "inherit"],
  });
}

/** The environment of a program whose author lives in this folder. */
export const homeSettings = (folder: string) => ({
  ...(process.env as Record<string, string>),
  HOME: folder,
  XDG_CONFIG_HOME: folder,
  XDG_DATA_HOME: folder,
  APPDATA: folder,
});

/** It lies in a frame of the window. */
function findPage(browser: Browser): Promise<Frame> {
  return persist(async () => {
    const windows = browser.contexts().flatMap((context) => context.pages());
    const frames = windows.flatMap((window) => window.frames());
    const page = frames.find((frame) => frame.url().endsWith("/index.html"));
    if (!page) throw new Error("The window shows no page.");
    return page;
  });
}

/** Tries until it succeeds. */
async function persist<T>(attempt: () => Promise<T>): Promise<T> {
  for (const giveUpAt = Date.now() + START_MS; ; await wait(100)) {
    try {
      return await attempt();
    } catch (error) {
      if (Date.now() > giveUpAt) throw error;
    }
  }
}
