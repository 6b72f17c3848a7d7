import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { createServer } from "node:net";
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
    const port = await findFreePort();
    const shell = startShell(homeFolder, [...args, `--remote-debugging-port=${port}`]);
    return Application.connect(homeFolder, shell, port);
  }

  private static async connect(homeFolder: string, shell: ChildProcess, port: number) {
    try {
      const browser = await connect(port);
      const [window] = browser.contexts()[0]?.pages() ?? [];
      if (!window) throw new Error("The program has opened no window.");
      // Left alone, the test tool would answer when a page holds its window back, not the shell.
      window.on("dialog", () => {});
      return new Application(homeFolder, shell, port, window, await findPage(window));
    } catch (error) {
      shell.kill("SIGKILL");
      throw error;
    }
  }

  /** Ends all of it at once, as a power cut would. */
  kill(): void {
    this.shell.kill("SIGKILL");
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
  async reconnect(): Promise<Application> {
    const connect = () => Application.connect(this.homeFolder, this.shell, this.port);
    const again = await connect();
    // Met while it loads, the page now and then seems to the test tool to do so for ever.
    const isThere = again.page.locator("#root *").first().waitFor({ timeout: 10_000 });
    return isThere.then(() => again, connect);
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
    const dialog = this.window.getByRole("dialog");
    await dialog.getByLabel("Name").fill(path);
    await dialog.getByLabel("Name").press("Enter");
  }

  /** Presses a button of the message that is open or about to open. */
  async decide(button: string): Promise<void> {
    await this.window.getByRole("button", { name: button }).click();
  }

  /** Closes the window and waits until the program has ended. */
  async close(): Promise<void> {
    const ended = once(this.shell, "exit");
    await this.window.close({ runBeforeUnload: true });
    await ended;
  }
}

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

async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const address = server.address();
  server.close();
  if (typeof address !== "object" || !address) throw new Error("No port is free.");
  return address.port;
}

async function connect(port: number): Promise<Browser> {
  for (const giveUpAt = Date.now() + START_MS; ; await pause()) {
    try {
      return await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    } catch (error) {
      if (Date.now() > giveUpAt) throw error;
    }
  }
}

/** In Electron the page fills the window; in a browser's window it lies in a frame. */
async function findPage(window: Page): Promise<Frame> {
  for (const giveUpAt = Date.now() + START_MS; Date.now() < giveUpAt; await pause()) {
    const page = window.frames().find((frame) => frame.url().endsWith("/index.html"));
    if (page) return page;
  }
  throw new Error("The window shows no page.");
}

const pause = () => new Promise((resolve) => setTimeout(resolve, 100));
