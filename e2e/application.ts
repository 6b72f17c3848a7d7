import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Frame, type Page } from "playwright";
import { onTestFinished } from "vitest";
import { findElectron } from "../scripts/runtime.mjs";

const START_MS = 60_000;

/** Stands in for the author's home folder until the test is over. */
export function makeHomeFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "quillet-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 20 }));
  return folder;
}

/** The whole program, driven in its window as an author uses it. */
export class Application {
  private constructor(
    private readonly homeFolder: string,
    private readonly shell: ChildProcess,
    /** The window itself: its menu and dialogs. */
    readonly window: Page,
    /** Quillet's page in the window. */
    readonly page: Frame,
  ) {}

  /** Started with the same home folder again, the program remembers. */
  static async start(homeFolder: string, ...args: string[]): Promise<Application> {
    const port = await findFreePort();
    const shell = startShell(homeFolder, [...args, `--remote-debugging-port=${port}`]);
    onTestFinished(() => {
      shell.kill("SIGKILL");
    });
    const browser = await connect(port);
    const [window] = browser.contexts()[0]?.pages() ?? [];
    if (!window) throw new Error("The program has opened no window.");
    // Left alone, the test tool would answer when a page holds its window back, not the shell.
    window.on("dialog", () => {});
    return new Application(homeFolder, shell, window, await findPage(window));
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

  /** Closes the window and waits until the program has ended. */
  async close(): Promise<void> {
    const ended = once(this.shell, "exit");
    await this.window.close({ runBeforeUnload: true });
    await ended;
  }
}

/** Started as by `npm start`, which has built it: in Electron, else in the installed browser. */
function startShell(homeFolder: string, args: string[]): ChildProcess {
  const electron = findElectron();
  const home = { HOME: homeFolder, XDG_CONFIG_HOME: homeFolder, XDG_DATA_HOME: homeFolder };
  return spawn(
    electron ?? process.execPath,
    ["dist-shell", ...args, ...(electron ? ["--no-sandbox"] : ["--headless=new"])],
    {
      env: { ...process.env, ...home, APPDATA: homeFolder },
      stdio: ["ignore", "ignore", "inherit"],
    },
  );
}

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
