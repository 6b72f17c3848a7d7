/*
 * Drives the editor with random input and keeps beside it a plain string that says what the book
 * must be. `open()` loads a book and takes its drawn text as the starting point; `write()` then
 * picks actions one by one. An action sends input to the page and makes the same change in `text`
 * at `place`, and `check()` afterwards compares `text` with `shown`, which is read from the page.
 * Where the outcome of an input cannot be foretold, `place` becomes null and the next change needs
 * a new click first. Choices are drawn from one seeded generator.
 */
import type { Browser, CDPSession, Page } from "playwright";
import { toProseDoc } from "../src/editor/state/toProseDoc";
import { parseDocx } from "../src/model/parseDocx";
import { drawText } from "./drawText";

/**
 * The words mix plain letters, accents, curly quotes, a dash, brackets and a digit, so that
 * `type()` has to switch between pressed keys and inserted text.
 */
const WORDS =
  "the garden was naïve and she didn’t know — why “all” rivers, (old) Ångström 7 sing".split(" ");
/**
 * An apostrophe counts only between letters: "didn’t" is one word, while the quotes around “all”
 * stay outside.
 */
const WORD = /[\p{L}\p{M}\p{N}]+(?:['’][\p{L}\p{M}\p{N}]+)*/gu;
/**
 * The index of a sign is the list level of its paragraph: "¶" is 0, outside of lists, and "②" is
 * 2. `levelAt()` and `setLevel()` rely on this order.
 */
const PARAGRAPH_SIGNS = "¶①②③④⑤⑥⑦⑧⑨";
/** What stands between the letters, apart from the ends of paragraphs. */
const STRUCTURE = /[╔╝├┤│¦▛▟«»═◆▣①-⑨]/;
/**
 * Stripped by `acceptStructure()` before it compares. Signs that are not listed here, such as "▣"
 * for a picture, must still agree there.
 */
const NO_LETTERS = /[\n¶①-⑨╔╝├┤│¦]/g;
/**
 * Two rows of two cells, the last cell empty.
 */
const TABLE = "<table><tr><td>one<td>two<tr><td>three<td></table>";
/**
 * Matches a table that has no other inside. Of nested tables only the inner one goes, so the signs
 * of the outer one remain and `readSelection()` refuses the selection.
 */
const WHOLE_TABLE = /╔[^╔╝]*╝/g;
/** How many actions the author may take back in one go. */
const MEMORY = 6;
/** Longer than the editor takes for one undo step. */
const PAUSE_MS = 1000;
const ACTIONS_PER_SAVE = 60;
const ACTIONS_PER_MEASURE = 250;
const PICTURE =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAUAAAAFCAYAAACNbyblAAAAHElEQVQI12P4//8/w38GIAXDIBKE0DHxgljNBAAO9TXL0Y4OHwAAAABJRU5ErkJggg==";

interface Point {
  x: number;
  y: number;
}

interface Place extends Point {
  pos: number;
}

interface Range {
  start: number;
  end: number;
}

interface PaintedRun extends Range {
  page: number;
  /** Null for what is no text. */
  text: string | null;
  isBold: boolean;
  isItalic: boolean;
  canBePressed: boolean;
}

/**
 * Someone who writes in the page by mouse and keyboard, and knows at every moment what the book must
 * be. The text is drawn by `drawText`, so that an index in it is a position in the book.
 */
export class Author {
  /** What the book must be. */
  private text = "";
  /** What it is. */
  private shown = "";
  /** What is selected, or where the caret stands. Null when the author has lost sight of it. */
  private place: Range | null = null;
  /** What the text was before each of the last actions. */
  private past: string[] = [];
  /**
   * One line for each action, with its number and name, followed by the indented lines of `note()`
   * for what was done in it.
   */
  private readonly log: string[] = [];
  private readonly counts = new Map<string, number>();
  private readonly heap: number[] = [];
  private readonly errors: string[] = [];

  /**
   * Private because an author is of use only after `open()` has read the book: until then `text`
   * and `shown` are both empty.
   */
  private constructor(
    private readonly page: Page,
    private readonly session: CDPSession,
    private seed: number,
  ) {
    // Errors are collected here and thrown by `check()`, so that they end the run at the action
    // after which they are noticed, together with its log.
    page.on("pageerror", (error) => this.errors.push(error.stack ?? error.message));
    page.on("console", (message) => {
      if (message.type() === "error") this.errors.push(message.text());
    });
  }

  static async open(browser: Browser, url: string, book: string, seed: number): Promise<Author> {
    const context = await browser.newContext({
      permissions: ["clipboard-read", "clipboard-write"],
      viewport: { width: 1200, height: 1000 },
    });
    const page = await context.newPage();
    // The function goes into the page as its source text, so `drawText` must not use anything from
    // its module. Init scripts run before the page's own, hence the order: both are added before
    // `goto()`.
    await page.addInitScript(`globalThis.drawText = ${drawText}`);
    await page.addInitScript({ path: new URL("writingPage.js", import.meta.url).pathname });
    await page.goto(url);
    const author = new Author(page, await context.newCDPSession(page), seed);
    await page.locator("input[type=file]").setInputFiles(book);
    await page.locator(".layout-line").first().waitFor({ timeout: 60_000 });
    // The first reading fills `shown` from nothing. `text` starts as a copy of it, and from then
    // on the two change independently: one by the model, one by the page.
    await author.read();
    author.text = author.shown;
    return author;
  }

  async write(actionCount: number): Promise<void> {
    const names = Object.keys(this.actions) as (keyof Author["actions"])[];
    for (let count = 1; count <= actionCount; count++) {
      // Every 60th action is a save whatever chance says; between those, a save can also be picked
      // like the others.
      const name = count % ACTIONS_PER_SAVE === 0 ? "save" : this.pick(names);
      const before = this.text;
      this.log.push(`${count} ${name}`);
      this.counts.set(name, (this.counts.get(name) ?? 0) + 1);
      await this.actions[name]();
      await this.check();
      // Keeps this action and the next from melting into one undo step, which would make the texts
      // in `past` unreachable.
      await this.page.evaluate(`pause(${PAUSE_MS})`);
      // `undo` shortens `past` itself. An action that left the text as it was, such as a save,
      // adds nothing, because there would be no different text to return to.
      if (name !== "undo" && this.text !== before)
        this.past = [...this.past, before].slice(-MEMORY);
      if (count % ACTIONS_PER_MEASURE === 0) await this.measureMemory();
    }
  }

  report(): string {
    const counts = [...this.counts].map(([name, count]) => `${name} ${count}`);
    const heap = this.heap.map((bytes) => (bytes / 1e6).toFixed(1));
    return `  ${counts.join(", ")}\n  heap in MB: ${heap.join(" ")}`;
  }

  shoot = () => this.page.screenshot({ path: process.env.SHOT ?? "/tmp/w/fail.png" });

  /**
   * These are lines, not actions: the notes count too, so a few busy actions can fill all 80.
   */
  lastActions = () => this.log.slice(-80).join("\n");

  close = () => this.page.context().close();

  // What an author does, if it can be done where he is

  private readonly actions = {
    // The keys of this object are the names `write()` picks from, so a new entry joins the choice
    // at once, and also changes what a given seed does. Each action leaves `text` as the page
    // should have it, or returns early if the place does not suit.
    write: async () => {
      await this.goSomewhere();
      await this.type(this.inventText(12));
    },
    writeOn: async () => {
      if (!this.place) return;
      if (this.random() < 0.3) await this.turnPages();
      await this.type(this.inventText(12));
    },
    // Types "teh", takes back two letters and goes on with "he ", which leaves "the ". The model
    // follows each step, so its caret is right when the last letters come.
    correctLetters: async () => {
      await this.goSomewhere();
      await this.type(`${this.inventText(3)}teh`);
      await this.press("Backspace", 2);
      this.change(-2, 0, "");
      await this.type("he ");
    },
    // Control+Backspace must take "two" and leave the space before it, so " one two" becomes " one
    // three ".
    takeBackWord: async () => {
      await this.goSomewhere();
      await this.type(" one two");
      await this.press("Control+Backspace");
      this.change(-3, 0, "");
      await this.type("three ");
    },
    // The empty text in the middle makes two Enters follow each other. In a list the second of
    // them falls on an empty item, which ends the list; `enter()` foresees that.
    startParagraphs: async () => {
      await this.goSomewhere();
      for (const words of [this.inventText(5), "", this.inventText(5)]) {
        await this.press("Enter");
        this.enter();
        await this.type(words);
      }
    },
    joinParagraphs: async () => {
      const pos = await this.goSomewhere();
      const start = this.startOfParagraph(pos);
      // Goes on only if an ordinary paragraph directly follows the end of another. After a table
      // the sign before is "╝", and at the start of the book the slice is empty, so both are
      // passed over.
      if (this.text.slice(start - 2, start) !== "\n¶") return;
      await this.pressArrows(pos, start);
      await this.press("Backspace");
      await this.read();
      // `text` is still unchanged here, so equality means that the first Backspace joined nothing.
      if (this.shown === this.text) await this.press("Backspace"); // only the indent was gone
      // Two characters go at a join: the "\n" that ends the upper paragraph and the "¶" that
      // begins the lower one.
      this.change(-2, 0, "");
      await this.type(" ");
    },
    replaceWord: async () => {
      if (await this.selectWord()) await this.type("word");
    },
    format: async () => {
      if (!(await this.selectWord())) return;
      const [key, look] = this.pick([
        ["b", "isBold"],
        ["i", "isItalic"],
      ] as const);
      // Both ranges exclude their end, so a run that merely touches the selection does not count.
      const isSelected = ({ start, end }: Range) =>
        start < (this.place?.end ?? 0) && end > (this.place?.start ?? 0);
      const readLooks = async () => {
        const runs = (await this.readPainted()).filter(isSelected);
        // The distinct looks in one string: "true", "false", or both with a comma if the selection
        // is mixed. After the key a single value must be left, and not the one from before.
        return [...new Set(runs.map((run) => run[look]))].join();
      };
      const before = await readLooks();
      await this.press(`Control+${key}`);
      const after = await readLooks();
      if (after === before || after.includes(",")) {
        throw new Error(`Control+${key}: ${look} was ${before}, and is ${after}`);
      }
      // The word is still selected, so typing now would replace it. Without a place, `writeOn`
      // does nothing and the other actions click first.
      this.place = null;
    },
    replaceStretch: async () => {
      await this.selectStretch();
      await this.replaceSelection();
    },
    moveStretch: async () => {
      await this.selectStretch();
      if (!(await this.readSelection())) return;
      const { start = 0, end = 0 } = this.place ?? {};
      // Taken before the cut, since afterwards these positions hold other text.
      const words = this.text.slice(start, end);
      const isCut = this.random() < 0.5;
      await this.press(isCut ? "Control+x" : "Control+c");
      if (isCut) this.removeSelected();
      // The model must already be without the cut words here: the new place is read from the page
      // as it is after the cut.
      await this.goSomewhere();
      await this.press("Control+v");
      this.change(0, 0, words);
    },
    pasteFromOutside: async () => {
      // Clipboard type, content, and what must be drawn. The first pasted paragraph continues the
      // one at the caret, so two paragraphs bring only one "\n¶".
      const [type, content, words] = this.pick([
        ["text/plain", "One\nTwo three", "One\n¶Two three"],
        ["text/html", "<p>One</p><p>Two <b>three</b></p>", "One\n¶Two three"],
        ["text/html", "One <i>two</i>", "One two"],
        ["text/html", `<img src="${PICTURE}">`, "▣"],
      ] as const);
      await this.goSomewhere();
      await this.copyOutside(type, content);
      await this.press("Control+v");
      this.change(0, 0, words);
    },
    pasteTable: async () => {
      const pos = await this.goSomewhere();
      if (this.isInTable(pos)) return; // there the cells would replace others
      await this.copyOutside("text/html", TABLE);
      await this.press("Control+v");
      // Only the letters are foretold. How the table splits the paragraph around it is left to
      // `acceptStructure()`, which compares without the signs and then adopts what the page has.
      this.change(0, 0, "onetwothree");
      await this.acceptStructure();
    },
    writeInCells: async () => {
      const cell = await this.lookFor((run) => isPlain(run) && this.isInTable(run.start));
      if (!cell) return;
      await this.goTo(cell);
      await this.type("cell ");
      await this.press("Tab");
      this.goToNextCell();
      await this.type("next ");
    },
    continueList: async () => {
      const item = await this.lookFor((run) => Boolean(run.text) && this.levelAt(run.start) > 0);
      if (!item) return;
      const pos = await this.goTo(item);
      // Goes to the end of the item first, so that Enter opens an empty one and does not split its
      // words.
      await this.pressArrows(pos, this.text.indexOf("\n", pos));
      await this.press("Enter");
      this.enter();
      // Tab goes one level deeper and Shift+Tab one back: from level 1 the new item passes through
      // 2 and 3 and ends at 2, with "item " typed at each.
      for (const [key, step] of [
        ["Tab", 1],
        ["Tab", 1],
        ["Shift+Tab", -1],
      ] as const) {
        await this.press(key);
        this.setLevel(this.levelAt(this.place?.start ?? 0) + step);
        await this.type("item ");
      }
      // The first Enter opens an empty item, the second turns it into an ordinary paragraph, so
      // the words that follow stand behind the list.
      for (let time = 0; time < 2; time++) {
        await this.press("Enter");
        this.enter();
      }
      await this.type("behind the list ");
    },
    deletePicture: async () => {
      const picture = await this.lookFor(({ start }) => this.text.charAt(start) === "▣");
      if (!picture) return;
      const pos = await this.goTo(picture);
      await this.press(this.pick(["Delete", "Backspace"]));
      // A clicked picture is selected as a whole, so either key removes just its one character.
      this.place = { start: pos, end: pos + 1 };
      this.change(0, 0, "");
    },
    replaceByMouse: async () => {
      const from = await this.goSomewhere();
      await this.page.mouse.down();
      // Scrolls while the button is held, so that the drag can end far from where it began, even
      // on another page.
      await this.page.mouse.wheel(0, this.random() * 3000 - 1000);
      await this.page.waitForTimeout(100);
      const { pos: to, x, y } = await this.findPlace();
      await this.page.mouse.move(x, y, { steps: 3 });
      await this.page.mouse.up();
      this.note(`drags from ${from} to ${to}`);
      // The drag may select something other than the letters from `from` to `to`, whole cells for
      // example, so what is replaced is read from the page.
      await this.replaceSelection();
    },
    save: async () => {
      // Waiting starts before the click; a download that begins at once would otherwise be missed.
      const download = this.page.waitForEvent("download");
      await this.page.getByRole("button", { name: "Save" }).click();
      const chunks = await (await (await download).createReadStream()).toArray();
      const saved = await parseDocx(Buffer.concat(chunks), { preloadFonts: false });
      // The saved file is read back and drawn like the open book, so it must give the same string,
      // signs included.
      const text = drawText(toProseDoc(saved, { styles: saved.package.styles }));
      if (text !== this.text) throw new Error(`Saved otherwise. ${compare(this.text, text)}`);
    },
    undo: async () => {
      // With an empty `past` this is 0, `at()` finds nothing and the action ends. Otherwise it
      // goes back 1 to `past.length` actions.
      const steps = this.past.length && 1 + Math.floor(this.random() * this.past.length);
      const target = this.past.at(-steps);
      if (target === undefined) return;
      const latest = this.text;
      const count = await this.repeatUntil("Control+z", target);
      this.place = null;
      if (this.random() < 0.5) {
        // Redo may take no more presses than undo did. `text` and `past` then hold as they were.
        await this.repeatUntil("Control+y", latest, count);
      } else {
        this.text = target;
        // With A, B, C in `past` and two steps back, the text is B again and only A is left to
        // return to.
        this.past = this.past.slice(0, -steps);
      }
    },
  };

  private async selectWord(): Promise<boolean> {
    const pos = await this.goSomewhere(2);
    const start = this.startOfParagraph(pos);
    const paragraph = this.text.slice(start, this.text.indexOf("\n", start));
    // Both ends of a word count as in it. In a paragraph that starts at 10 with "a lamp", a click
    // at 13 finds "lamp" and the place becomes 12 to 16.
    const word = [...paragraph.matchAll(WORD)].find(
      ({ 0: letters, index }) => start + index <= pos && pos <= start + index + letters.length,
    );
    // Cleared before the early return: a double click off a word selects something the model does
    // not know.
    this.place = null;
    if (!word || this.isInTable(pos)) return false; // there it selects the cell
    this.place = { start: start + word.index, end: start + word.index + word[0].length };
    return true;
  }

  private async selectStretch(): Promise<void> {
    await this.goSomewhere();
    const [key, most] = this.pick([
      ["ArrowRight", 30],
      ["ArrowLeft", 30],
      ["ArrowDown", 20],
      ["ArrowUp", 20],
      ["PageDown", 4],
      ["End", 1],
      ["Home", 1],
    ] as const);
    // `place` still holds the click afterwards. How far the arrows reach depends on the layout, so
    // callers go on with `readSelection()` or `replaceSelection()`.
    await this.press(`Shift+${key}`, 1 + Math.floor(this.random() * most));
  }

  private async readSelection(): Promise<boolean> {
    const selected = await this.page.evaluate<Range>("readSelection()");
    this.note(`has selected from ${selected.start} to ${selected.end}`);
    if ((await this.readCells()).length > 0) return false;
    // Whole tables may be replaced along with the text around them. Half a table leaves one of its
    // signs behind, which `STRUCTURE` then finds; an empty selection is refused too.
    const words = this.text.slice(selected.start, selected.end).replaceAll(WHOLE_TABLE, "");
    const canBeReplaced = words !== "" && !STRUCTURE.test(words);
    this.place = canBeReplaced ? selected : null;
    return canBeReplaced;
  }

  /** The contents of the selected cells. */
  private readCells = (): Promise<Range[]> => this.page.evaluate("readCells()");

  private async replaceSelection(): Promise<void> {
    const cells = await this.readCells();
    if (cells.length > 0) return this.emptyCells(cells);
    if (!(await this.readSelection())) return;
    if (this.random() < 0.5) {
      await this.type(this.inventText(3));
    } else {
      await this.press("Delete");
      this.removeSelected();
    }
  }

  private async emptyCells(cells: readonly Range[]): Promise<void> {
    this.note(`has selected ${cells.length} cells`);
    await this.press("Delete");
    const [start, end] = [cells[0]?.start ?? 0, cells.at(-1)?.end ?? 0];
    // All cells are selected if the table's opening signs stand right before the first, its
    // closing signs right behind the last, and "│" parts the text into as many pieces as there are
    // cells.
    const isWholeTable =
      this.text.slice(0, start).endsWith("╔├│") &&
      this.text.slice(end).startsWith("¦┤╝") &&
      this.text.slice(start, end).split("│").length === cells.length;
    // A whole table goes with the three signs on either side. Otherwise each cell keeps one empty
    // paragraph, and the cells are emptied from the last to the first so that the positions of the
    // earlier ones stay valid.
    for (const cell of isWholeTable ? [{ start: start - 3, end: end + 3 }] : cells.toReversed()) {
      this.place = cell;
      this.change(0, 0, isWholeTable ? "" : "¶\n");
    }
    if (isWholeTable) await this.acceptStructure(); // it may have been the only block there
    this.place = null;
  }

  private async repeatUntil(key: string, text: string, most = 40): Promise<number> {
    // Counts presses by looking at the text after each, since one action can take several undo
    // steps. The number goes back to the caller for the way forward.
    for (let count = 1; count <= most; count++) {
      await this.press(key);
      await this.read();
      if (this.shown === text) return count;
    }
    throw new Error(`${key} does not bring back the text. ${compare(text, this.shown)}`);
  }

  /**
   * The function runs in the page and sees nothing of this module, so both values are handed over
   * as an argument.
   */
  private copyOutside = (type: string, content: string): Promise<void> =>
    this.page.evaluate(
      ([type, content]) =>
        navigator.clipboard.write([new ClipboardItem({ [type]: new Blob([content], { type }) })]),
      [type, content] as const,
    );

  // The hands

  /** Faster than the page can paint. */
  private async press(keys: string, times = 1): Promise<void> {
    this.note(`presses ${keys} ${times}`);
    const { keyboard } = this.page;
    // "Control+z" gives the key "z" and the modifier "Control"; a plain key has no modifier. The
    // modifier is held around all presses, not pressed anew for each.
    const [key = "", modifier] = keys.split("+").reverse();
    if (modifier) await keyboard.down(modifier);
    await Promise.all(Array.from({ length: times }, () => keyboard.press(key)));
    if (modifier) await keyboard.up(modifier);
  }

  private async pressArrows(from: number, to: number): Promise<void> {
    const between = this.text.slice(Math.min(from, to), Math.max(from, to));
    const objects = between.match(/[▣◆]/g) ?? []; // each is selected on the way
    // One press for each character, and one more for each object: from 20 back to 15 over a
    // picture takes 6. This holds within one paragraph, where both callers stay; a paragraph end
    // is drawn with two characters.
    await this.press(from < to ? "ArrowRight" : "ArrowLeft", between.length + objects.length);
    this.place = { start: to, end: to };
  }

  private async type(words: string): Promise<void> {
    this.note(`types "${words}"`);
    const { keyboard } = this.page;
    // "naïve" falls into "na", "ï" and "ve". Printable ASCII is pressed key by key; the rest is
    // inserted as text, as the keyboard has no key for it.
    for (const [letters] of words.matchAll(/[ -~]+|[^ -~]+/g)) {
      const hasKeys = /[ -~]/.test(letters);
      if (hasKeys) await Promise.all(Array.from(letters, (letter) => keyboard.press(letter)));
      else await keyboard.insertText(letters);
    }
    // Replaces the selection if `place` is a range, just as typing does. If `place` is null this
    // throws.
    this.change(0, 0, words);
  }

  /** Looks at another page now and then, and presses between two letters in view. */
  private async goSomewhere(clickCount = 1): Promise<number> {
    if (this.random() < 0.3) await this.turnPages();
    return this.goTo(await this.findPlace(), clickCount);
  }

  private turnPages = () => this.page.evaluate(`showPage(${this.random()})`);

  private async goTo({ pos, x, y }: Place, clickCount = 1): Promise<number> {
    await this.page.mouse.click(x, y, { clickCount });
    this.note(`clicks at ${pos}: ${this.around(pos)}`);
    this.place = { start: pos, end: pos };
    return pos;
  }

  /** A place in a run that is in view, if there is one like that. */
  private async lookFor(isWanted: (run: PaintedRun) => boolean): Promise<Place | null> {
    const runs = await this.readPainted();
    // Also guards `pick()`, which throws on an empty list: no match is an ordinary answer here.
    const wanted = runs.filter((run) => run.canBePressed && isWanted(run));
    if (wanted.length === 0) return null;
    const { start, end, text } = this.pick(wanted);
    // Both ends can be drawn: a run from 10 to 14 gives 10, 11, 12, 13 or 14. What is no text has
    // only its start.
    const pos = text === null ? start : start + Math.floor(this.random() * (end - start + 1));
    return { pos, ...(await this.page.evaluate<Point>(`findPoint(${start}, ${pos})`)) };
  }

  private async findPlace(): Promise<Place> {
    // Right after a change or a turn of pages nothing may be painted yet, so it tries again every
    // 50 ms and looks at another page after every tenth failure.
    for (let tries = 0; tries < 50; tries++) {
      const place = await this.lookFor(isPlain);
      if (place) return place;
      await this.page.waitForTimeout(50);
      if (tries % 10 === 9) await this.turnPages();
    }
    throw new Error("No text is in view");
  }

  // What the book must be

  /** Puts words in place of what is selected and so much more before and behind it. */
  private change(before: number, behind: number, words: string): void {
    if (!this.place) throw new Error("There is no caret");
    const { start, end } = this.place;
    // With the caret at 10 and `before` at -2, the characters at 8 and 9 go and the caret lands at
    // 8, plus the length of the words.
    this.text = this.text.slice(0, start + before) + words + this.text.slice(end + behind);
    const caret = start + before + words.length;
    this.place = { start: caret, end: caret };
  }

  /** Of the first and the last paragraph one is left: the last, if all of the first was selected. */
  private removeSelected(): void {
    const { start, end } = this.place ?? { start: 0, end: 0 };
    // Take "①one\n¶two\n" with 1 to 7 selected: all of "one" is in it and "w" follows, so the rest
    // "wo" keeps the level of its own paragraph, 0. If the selection reached the "\n" behind
    // "two", the level of the first would stay.
    const isFirstWhole = this.startOfParagraph(start) === start && this.text.charAt(end) !== "\n";
    const level = this.levelAt(isFirstWhole ? end : start);
    this.change(0, 0, "");
    this.setLevel(level);
  }

  /** In an empty list item Enter ends the list. */
  private enter(): void {
    const caret = this.place?.start ?? 0;
    const start = this.startOfParagraph(caret);
    const isEmptyItem = this.levelAt(caret) > 0 && this.text.charAt(start) === "\n";
    // A new paragraph takes over the sign of the old one: Enter behind "②abc" gives "②abc\n②".
    if (isEmptyItem) this.setLevel(0);
    else this.change(0, 0, `\n${this.text.charAt(start - 1)}`);
  }

  /** Of the list item there, from 1; 0 is outside of lists. */
  private levelAt = (pos: number) =>
    PARAGRAPH_SIGNS.indexOf(this.text.charAt(this.startOfParagraph(pos) - 1));

  private setLevel(level: number): void {
    // One sign replaces another, so no position shifts and `place` stays valid.
    const sign = this.startOfParagraph(this.place?.start ?? 0) - 1;
    const { text } = this;
    this.text = text.slice(0, sign) + PARAGRAPH_SIGNS.charAt(level) + text.slice(sign + 1);
  }

  private startOfParagraph(pos: number): number {
    let start = pos;
    // Also stops at the very start: `charAt(-1)` is empty, and every string includes the empty
    // one. `levelAt()` gets 0 there for the same reason.
    while (!PARAGRAPH_SIGNS.includes(this.text.charAt(start - 1))) start--;
    return start;
  }

  /** In the last cell Tab puts a tab. */
  private goToNextCell(): void {
    const caret = this.place?.start ?? 0;
    const next = this.text.indexOf("│¶", caret) + 2;
    const end = this.text.indexOf("╝", caret);
    // Without a match `next` is -1 + 2 = 1, which the first condition rejects. The second rejects
    // a cell behind the end of this table, which belongs to another one.
    if (next > 1 && next < end) this.place = { start: next, end: next };
    else this.change(0, 0, "→");
  }

  private isInTable(pos: number): boolean {
    const before = this.text.slice(0, pos);
    // More tables begun than ended before this point. Each split gives one piece more than there
    // are signs, which cancels out, and nested tables are counted rightly.
    return before.split("╔").length > before.split("╝").length;
  }

  // The eyes

  private async check(): Promise<void> {
    await this.read();
    // The edited text comes first: if it is wrong already, the painting could only report the same
    // difference less clearly.
    if (this.shown !== this.text) throw new Error(compare(this.text, this.shown));
    if (this.errors.length > 0) throw new Error(`The page says: ${this.errors.join("\n")}`);
    this.checkPainted(await this.readPainted());
  }

  private checkPainted(runs: readonly PaintedRun[]): void {
    let last: PaintedRun | undefined;
    for (const run of runs.toSorted((a, b) => a.start - b.start)) {
      const expected = this.text.slice(run.start, run.end);
      if (isPlain(run) && run.text !== expected) {
        throw new Error(`Painted at ${run.start}: "${run.text}" for "${expected}"`);
      }
      // Looks for a gap only between runs on the same or neighbouring pages, since pages further
      // apart need not have those between them painted. Signs and spaces in a gap do not matter,
      // only what `\w` matches.
      const missing = last && run.page - last.page < 2 ? this.text.slice(last.end, run.start) : "";
      if (/\w/.test(missing)) throw new Error(`Not painted at ${last?.end}: "${missing}"`);
      last = run;
    }
  }

  /** Brings `shown` up to date with the text that is really edited. */
  private async read(): Promise<void> {
    // `from` and `to` count in the old `shown`: 5, 7 and "abc" put three characters in place of
    // two. Each answer builds on the one before, so none may be dropped.
    const { from, to, text } = await this.page.evaluate<{ from: number; to: number; text: string }>(
      "readChanges()",
    );
    this.shown = this.shown.slice(0, from) + text + this.shown.slice(to);
  }

  private readPainted = (): Promise<PaintedRun[]> => this.page.evaluate("readPainted()");

  /** After what has no single right outcome: the letters must be right, the rest is taken as it is. */
  private async acceptStructure(): Promise<void> {
    await this.read();
    const [expected, found] = [this.text, this.shown].map((text) =>
      text.replaceAll(NO_LETTERS, ""),
    );
    if (expected !== found) throw new Error(compare(expected ?? "", found ?? ""));
    this.text = this.shown;
    this.place = null;
  }

  private async measureMemory(): Promise<void> {
    // Without this the figure would include garbage that merely waits to be collected, and a leak
    // could not be told from it.
    await this.session.send("HeapProfiler.collectGarbage");
    this.heap.push((await this.session.send("Runtime.getHeapUsage")).usedSize);
  }

  private note(words: string): void {
    this.log.push(`  ${words}`);
  }

  private around(pos: number): string {
    return JSON.stringify(`${this.text.slice(pos - 20, pos)}|${this.text.slice(pos, pos + 20)}`);
  }

  // Chance, which is the same for the same seed

  private random(): number {
    // The seed is the whole state, kept to 32 bits by `| 0`. One draw more or less anywhere
    // changes all that follow, so a run repeats only if the same draws are made in the same order.
    this.seed = (this.seed + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.seed ^ (this.seed >>> 15), 1 | this.seed);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` makes the number unsigned, so that the result runs from 0 up to but not including 1;
    // `pick()` needs this to stay within its list.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }

  private pick<Item>(items: readonly Item[]): Item {
    const item = items[Math.floor(this.random() * items.length)];
    if (item === undefined) throw new Error("There is nothing to choose from");
    return item;
  }

  private inventText(most: number): string {
    const count = 1 + Math.floor(this.random() * most);
    // Each word brings its own space, so whatever is typed next begins a new word.
    return Array.from({ length: count }, () => `${this.pick(WORDS)} `).join("");
  }
}

/** Whether every letter that is painted has a position: a field has one, and a note shows its number. */
const isPlain = ({ text, start, end }: PaintedRun) =>
  text?.length === end - start && !/^\d+$/.test(text);

/** Where two texts differ, in a form that can be read. */
function compare(expected: string, found: string): string {
  let start = 0;
  while (start < expected.length && expected[start] === found[start]) start++;
  let end = 0;
  // Keeps the common end from overlapping the common start: for "aa" and "aaa" the start takes 2,
  // nothing is left for the end, and the difference shows as "[]" and "[a]".
  const shorter = Math.min(expected.length, found.length) - start;
  while (end < shorter && expected.at(-1 - end) === found.at(-1 - end)) end++;
  const show = (text: string) => {
    // Counted from the front because `end` can be 0, and `slice(start, -0)` would be empty.
    const middle = text.slice(start, text.length - end);
    const short = middle.length > 300 ? `${middle.slice(0, 150)} … ${middle.slice(-150)}` : middle;
    const behind = text.slice(text.length - end).slice(0, 30);
    return JSON.stringify(`${text.slice(Math.max(0, start - 30), start)}[${short}]${behind}`);
  };
  return `At ${start}\n  expected ${show(expected)}\n  found    ${show(found)}`;
}
