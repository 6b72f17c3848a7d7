/*
 * Starts the built shell in Electron and gives tests the same operations as the browser-driven
 * `Application`. Inside the main process it replaces three dialog functions with ones that queue a
 * resolver for each question, and the methods that choose or decide answer the oldest question in
 * that queue. Menu items are clicked in the main process too.
 */
import { setTimeout as wait } from "node:timers/promises";
import type { MessageBoxOptions } from "electron";
import { _electron, type ElectronApplication as Electron, type JSHandle } from "playwright";
import { findElectron } from "../scripts/runtime.mjs";
import { Application, homeSettings } from "./application";

/** What the shell has asked the author and not heard yet. */
type Questions = ((answer: unknown) => void)[];

/** The program in Electron. Nobody can press the system's menus and dialogs: the shell gets the answers. */
export class ElectronApplication extends Application {
  private electron!: Electron;
  private questions!: JSHandle<Questions>;

  static override async start(homeFolder: string, ...args: string[]): Promise<Application> {
    const electron = await _electron.launch({
      executablePath: findElectron(),
      args: ["dist-shell", "--no-sandbox", ...args],
      env: homeSettings(homeFolder),
    });
    // The array stays in the main process. The test holds only a handle to it, through which
    // `answer` later reaches the same array.
    const questions = await electron.evaluateHandle(({ dialog }) => {
      const questions: Questions = [];
      const ask = () => new Promise((answer) => questions.push(answer));
      // The answer is a button's label, turned into its index: with the buttons "Save" and
      // "Cancel", "Cancel" gives 1. A label that is not among them gives -1.
      const decide = async (_window: unknown, { buttons = [] }: MessageBoxOptions) => ({
        response: buttons.indexOf(String(await ask())),
      });
      Object.assign(dialog, { showOpenDialog: ask, showSaveDialog: ask, showMessageBox: decide });
      return questions;
    });
    const window = await electron.firstWindow();
    await window.waitForLoadState();
    const page = window.mainFrame();
    // The port is 0 because only the inherited `reconnect` uses it, and that is overridden here.
    const application = new ElectronApplication(homeFolder, electron.process(), 0, window, page);
    return Object.assign(application, { electron, questions });
  }

  override chooseMenuItem(menu: string, item: string): Promise<void> {
    return this.electron.evaluate(
      ({ Menu }, labels) => {
        // Each label leads one level down, and an item without a submenu is clicked: for "File"
        // and "Save", the first gives the items among which the second is found.
        let items = Menu.getApplicationMenu()?.items;
        for (const label of labels) {
          const chosen = items?.find((item) => item.label === label);
          items = chosen?.submenu?.items;
          if (!items) chosen?.click();
        }
      },
      [menu, item],
    );
  }

  /**
   * One object serves both dialogs: an open dialog's result has `filePaths`, a save dialog's has
   * `filePath`.
   */
  override chooseFile(path: string): Promise<void> {
    return this.answer({ canceled: false, filePath: path, filePaths: [path] });
  }

  override decide(button: string): Promise<void> {
    return this.answer(button);
  }

  /** It stays connected. */
  override async reconnect(): Promise<Application> {
    return this;
  }

  override decideBeside(button: string): Promise<void> {
    return this.answer(button);
  }

  override async close(): Promise<void> {
    // Listening starts before the window is told to close, or the event could pass unheard.
    const closed = this.electron.waitForEvent("close");
    await this.electron.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows()[0]?.close());
    await closed;
  }

  private async answer(answer: unknown): Promise<void> {
    // Asked again and again: the shell may throw away an answer that is long in coming.
    const give = () =>
      this.questions.evaluate((questions, answer) => {
        const question = questions.shift();
        question?.(answer);
        return question !== undefined;
      }, answer);
    // An empty queue gives false, so an answer may come before its question. There is no limit
    // here: without a question this goes on until the test times out.
    while (!(await give())) await wait(50);
  }
}
