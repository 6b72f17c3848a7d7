import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { readdir } from "node:fs/promises";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { setTimeout as wait } from "node:timers/promises";
import { type BrowserContext, chromium, type Frame, type Keyboard, type Page } from "playwright";
import { Application } from "../../e2e/application";
import { chromiumLaunch } from "../../e2e/chromium";

/** Where the author sits until something is killed. */
export interface Seat {
  page: Page | Frame;
  keyboard: Keyboard;
}

export abstract class Program {
  constructor(protected readonly home: string) {}

  /** What can be killed. */
  abstract readonly parts: readonly string[];
  /** Starts what does not run. */
  abstract sitDown(): Promise<Seat>;
  /** Answers when the page has gone. */
  abstract kill(part: string): Promise<number>;
  abstract end(): Promise<void>;

  /** Where the service keeps a book. */
  async findFolder(bookId: string): Promise<string> {
    const authors = join(this.home, "Quillet/service/authors");
    const [author = ""] = await readdir(authors);
    return join(authors, author, "books", bookId);
  }
}

/** In its own window: shell, service and page end together, or the page alone. */
export class WindowProgram extends Program {
  readonly parts = ["page", "window", "shell"];
  private application?: Application;

  async sitDown(): Promise<Seat> {
    this.application ??= await Application.start(this.home);
    const { page, window } = this.application;
    return { page, keyboard: window.keyboard };
  }

  async kill(part: string): Promise<number> {
    const { application } = this;
    const killedAt = Date.now();
    if (part === "shell") await application?.kill();
    else await application?.killWindow(part === "page" ? "page" : "all");
    await wait(1000);
    this.application = part === "page" ? await application?.reconnect() : undefined;
    return killedAt;
  }

  async end(): Promise<void> {
    await this.application?.kill();
  }
}

/** In a plain browser: the service ends while the author types on, and comes back. */
export class BrowserProgram extends Program {
  readonly parts = ["service"];
  private service?: ChildProcess;
  private browser?: BrowserContext;
  private page?: Page;
  private address = "";

  async sitDown(): Promise<Seat> {
    if (!this.service) await this.startService();
    if (!this.browser) {
      const profile = join(this.home, "browser");
      this.browser = await chromium.launchPersistentContext(profile, chromiumLaunch);
    }
    if (!this.page || this.page.isClosed()) {
      this.page = await this.browser.newPage();
      await this.page.goto(this.address);
    }
    return { page: this.page, keyboard: this.page.keyboard };
  }

  async kill(): Promise<number> {
    this.service?.kill("SIGKILL");
    await wait(2000);
    await this.startService();
    await wait(2000);
    const closedAt = Date.now();
    await this.page?.close(); // without a word
    return closedAt;
  }

  async end(): Promise<void> {
    this.service?.kill("SIGKILL");
    await this.browser?.close();
  }

  private async startService(): Promise<void> {
    const { home } = this;
    this.service = spawn(process.execPath, ["dist-shell", "--serve-page", "--no-open"], {
      env: { ...process.env, HOME: home, XDG_CONFIG_HOME: home, APPDATA: home },
      stdio: ["ignore", "pipe", "inherit"],
    });
    const [line] = await once(createInterface(this.service.stdout!), "line");
    const address = /http:\S+/.exec(line)?.[0] ?? "";
    this.address ||= address;
    if (address === this.address) return;
    // For a moment, another program has taken the port.
    this.service.kill("SIGKILL");
    await wait(1000);
    await this.startService();
  }
}
