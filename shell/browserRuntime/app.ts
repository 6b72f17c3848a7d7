import { execFileSync } from "node:child_process";
import { EventEmitter } from "node:events";
import { homedir } from "node:os";
import { join } from "node:path";
import { userDataFolder } from "../../scripts/runtime.mjs";

interface AppWindow {
  close(): void;
}

class App extends EventEmitter {
  readonly isPackaged = false;
  private readonly windows = new Set<AppWindow>();
  private quitting = false;
  private ended = false;

  getPath(name: "userData" | "home" | "documents"): string {
    if (name === "userData") return userDataFolder;
    return name === "home" ? homedir() : documentsFolder();
  }

  /** Only Windows groups windows by it, and those of a browser it groups by the browser's own. */
  setAppUserModelId(): void {}

  async whenReady(): Promise<void> {}

  /** Asks the windows to close first. One that stays open keeps the program running. */
  quit(): void {
    this.quitting = true;
    this.emit("before-quit", new PreventableEvent());
    if (this.windows.size === 0) this.end();
    for (const window of this.windows) window.close();
  }

  exit(code = 0): void {
    process.exit(code);
  }

  addWindow(window: AppWindow): void {
    this.windows.add(window);
  }

  removeWindow(window: AppWindow): void {
    this.windows.delete(window);
    if (this.windows.size > 0) return;
    if (!this.quitting) this.emit("window-all-closed");
    // There is no icon in a dock that could open the window again.
    this.end();
  }

  private end(): void {
    if (this.ended) return;
    this.ended = true;
    const event = new PreventableEvent();
    this.emit("will-quit", event);
    if (!event.defaultPrevented) this.exit();
  }
}

function documentsFolder(): string {
  try {
    // Linux calls it by a name in the author's language.
    return execFileSync("xdg-user-dir", ["DOCUMENTS"], { encoding: "utf8" }).trim();
  } catch {
    return join(homedir(), "Documents");
  }
}

export class PreventableEvent {
  defaultPrevented = false;

  preventDefault(): void {
    this.defaultPrevented = true;
  }
}

export const app = new App();

for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, () => app.quit());

// As in Electron: what fails without anybody waiting for it must not end the program, and with it the
// service that has the author's words.
process.on("unhandledRejection", (reason) => console.error(reason));
