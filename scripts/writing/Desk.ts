import type { Browser, CDPSession, Page } from "playwright";
import { openBook, openEditor, saveBook } from "../../e2e/book";
import type { Range } from "./Draft";
import { drawText } from "./drawText";

export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface PaintedRun extends Range {
  readonly page: number;
  /** Null for what is no text. */
  readonly text: string | null;
  readonly isBold: boolean;
  readonly isItalic: boolean;
  readonly canBePressed: boolean;
}

/** A book open in the browser: what hands can do to it, what eyes see, and a diary of both. */
export class Desk {
  readonly diary: string[] = [];
  /** What the page has complained about. */
  readonly errors: string[] = [];
  private text = "";

  private constructor(
    private readonly page: Page,
    private readonly session: CDPSession,
  ) {
    page.on("pageerror", (error) => this.errors.push(error.stack ?? error.message));
    page.on("console", (message) => {
      if (message.type() === "error") this.errors.push(message.text());
    });
  }

  static async open(browser: Browser, url: string, book: string): Promise<Desk> {
    const context = await browser.newContext({
      permissions: ["clipboard-read", "clipboard-write"],
      viewport: { width: 1200, height: 1000 },
    });
    const page = await context.newPage();
    await page.addInitScript(`globalThis.drawText = ${drawText}`);
    await page.addInitScript({ path: new URL("page.js", import.meta.url).pathname });
    await openEditor(page, url);
    const desk = new Desk(page, await context.newCDPSession(page));
    await openBook(page, book);
    await page.locator(".layout-line").first().waitFor({ timeout: 60_000 });
    // The first pages are there before the rest of the text.
    await page.waitForFunction(
      () => window.__quilldesk_parity?.getEditorRef()?.getDocument()?.isBeginning === undefined,
    );
    return desk;
  }

  close = () => this.page.context().close();

  note(words: string): void {
    this.diary.push(`  ${words}`);
  }

  // Hands

  /** Faster than the page can paint. */
  async press(keys: string, times = 1): Promise<void> {
    this.note(`presses ${keys} ${times}`);
    const { keyboard } = this.page;
    const [key = "", modifier] = keys.split("+").reverse();
    if (modifier) await keyboard.down(modifier);
    await Promise.all(Array.from({ length: times }, () => keyboard.press(key)));
    if (modifier) await keyboard.up(modifier);
  }

  async type(words: string): Promise<void> {
    this.note(`types "${words}"`);
    const { keyboard } = this.page;
    for (const [letters] of words.matchAll(/[ -~]+|[^ -~]+/g)) {
      const hasKeys = /[ -~]/.test(letters);
      if (hasKeys) await Promise.all(Array.from(letters, (letter) => keyboard.press(letter)));
      else await keyboard.insertText(letters);
    }
  }

  click = ({ x, y }: Point, clickCount = 1) => this.page.mouse.click(x, y, { clickCount });

  /** From where the mouse is, over pages that roll by. */
  async drag(distance: number, findEnd: () => Promise<Point>): Promise<void> {
    const { mouse } = this.page;
    await mouse.down();
    await mouse.wheel(0, distance);
    await this.page.waitForTimeout(100);
    const { x, y } = await findEnd();
    await mouse.move(x, y, { steps: 3 });
    await mouse.up();
  }

  /** Shows the page that stands so far into the book, from 0 up to 1. */
  turnPages = (share: number) => this.page.evaluate(`showPage(${share})`);

  /** Puts into the clipboard what another program could have put there. */
  copyOutside = (type: string, content: string): Promise<void> =>
    this.page.evaluate(
      ([type, content]) =>
        navigator.clipboard.write([new ClipboardItem({ [type]: new Blob([content], { type }) })]),
      [type, content] as const,
    );

  trackChanges = (active: boolean) => this.page.evaluate(`trackChanges(${active})`);

  save = (): Promise<Buffer> => saveBook(this.page);

  /** Takes no time, but the editor believes that it did. */
  pause = (ms: number) => this.page.evaluate(`pause(${ms})`);

  // Eyes

  /** The text that is really edited, drawn by `drawText`. */
  async readText(): Promise<string> {
    const { from, to, text } = await this.page.evaluate<{ from: number; to: number; text: string }>(
      "readChanges()",
    );
    this.text = this.text.slice(0, from) + text + this.text.slice(to);
    return this.text;
  }

  readPainted = (): Promise<PaintedRun[]> => this.page.evaluate("readPainted()");

  /** In the painted run that begins at `start`: the place of the letter at `pos`. */
  findPoint = (start: number, pos: number): Promise<Point> =>
    this.page.evaluate(`findPoint(${start}, ${pos})`);

  readSelection = (): Promise<Range> => this.page.evaluate("readSelection()");

  /** Whether words are there that a tracked change has put in or deleted. */
  hasChange = (type: "insertion" | "deletion", range: Range): Promise<boolean> =>
    this.page.evaluate(`hasChange("${type}", ${JSON.stringify(range)})`);

  /** The contents of the selected cells. */
  readCells = (): Promise<Range[]> => this.page.evaluate("readCells()");

  /** How long the page was busy with a key press since the last call, at most. */
  readSlowestPress = (): Promise<number> => this.page.evaluate("readSlowestPress()");

  /** What is left after the garbage is collected. */
  async measureMemory(): Promise<{ bytes: number; nodes: number }> {
    await this.session.send("HeapProfiler.collectGarbage");
    const { usedSize: bytes } = await this.session.send("Runtime.getHeapUsage");
    return { bytes, nodes: (await this.session.send("Memory.getDOMCounters")).nodes };
  }

  takePicture = (path: string) => this.page.screenshot({ path });
}
