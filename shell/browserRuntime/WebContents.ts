import { EventEmitter } from "node:events";
import type { KeyboardInputEvent } from "electron";
import type { Session } from "../../service/browser/BrowserConnection";
import { PreventableEvent } from "./app";
import { describeKey } from "./keyCodes";
import type { OpenedPage } from "./openFramedPage";

type WindowOpenHandler = (details: { url: string }) => { action: "allow" | "deny" };

/** The page in the window. */
export class WebContents extends EventEmitter {
  /** We debug the page all the time. */
  readonly debugger = {
    attach() {},
    sendCommand: async (method: string, params?: object) =>
      this.page?.session.send(method as never, params as never),
  };

  private page: OpenedPage | null = null;
  private browser: Session | null = null;
  private windowOpenHandler: WindowOpenHandler = () => ({ action: "allow" });

  connect(page: OpenedPage, browser: Session): void {
    this.page = page;
    this.browser = browser;
    page.session.on("Inspector.targetCrashed", () =>
      this.emit("render-process-gone", {}, { reason: "crashed" }),
    );
    page.session.send("Inspector.enable");
  }

  reload(): void {
    this.page?.session.send("Page.reload");
  }

  /** By its process: a page that is about to be loaded anew hears no command. */
  async forcefullyCrashRenderer(): Promise<void> {
    const { processInfo = [] } = (await this.browser?.send("SystemInfo.getProcessInfo")) ?? {};
    for (const { type, id } of processInfo) if (type === "renderer") process.kill(id, "SIGKILL");
  }

  send(channel: string, ...args: unknown[]): void {
    this.page?.link.pushToPage(channel, ...args);
  }

  sendInputEvent(event: KeyboardInputEvent): void {
    this.page?.session.send("Input.dispatchKeyEvent", describeKey(event));
  }

  setWindowOpenHandler(handler: WindowOpenHandler): void {
    this.windowOpenHandler = handler;
  }

  /** A command of the browser's own, for whatever has the focus. */
  edit(command: "cut" | "copy" | "paste"): void {
    this.page?.session.send("Input.dispatchKeyEvent", { type: "keyDown", commands: [command] });
  }

  allowsNavigation(url: string): boolean {
    const event = Object.assign(new PreventableEvent(), { url });
    this.emit("will-navigate", event);
    return !event.defaultPrevented;
  }

  allowsWindow(url: string): boolean {
    return this.windowOpenHandler({ url }).action === "allow";
  }

  /** Whether the window closes although its page holds it back. */
  overrulesPage(): boolean {
    const event = new PreventableEvent();
    this.emit("will-prevent-unload", event);
    return event.defaultPrevented;
  }
}
