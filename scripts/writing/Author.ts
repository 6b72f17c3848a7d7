import { Chance } from "./Chance";
import { compareTexts } from "./compareTexts";
import type { Desk, PaintedRun, Point } from "./Desk";
import { Draft } from "./Draft";

/** How many actions the author may take back in one go. */
const MEMORY = 6;
const NO_LETTERS = /[\n¶①-⑨╔╝├┤│¦⟦⟧]/g;
/** What the caret passes without a stop: a note's further digits, a control's edges, accents and joiners behind a letter. */
const NO_STOPS = /[₀-₉⟦⟧]|(?<!^)[\p{M}\u200c\u200d]/gu;
/** Hebrew, Arabic and their like, which run to the left. */
const LEFTWARD = /[\u0590-\u08ff]/;

interface Place extends Point {
  readonly pos: number;
}

/** Someone who writes in the page by mouse and keyboard, and knows at every moment what the book must be. */
export class Author {
  readonly chance: Chance;
  /** What the text was before each of the last actions. */
  past: readonly string[] = [];

  private constructor(
    readonly desk: Desk,
    readonly draft: Draft,
    seed: number,
  ) {
    this.chance = new Chance(seed);
  }

  static async sitDown(desk: Desk, seed: number): Promise<Author> {
    return new Author(desk, new Draft(await desk.readText()), seed);
  }

  remember(text: string): void {
    this.past = [...this.past, text].slice(-MEMORY);
  }

  // Writing

  async type(words: string): Promise<void> {
    await this.desk.type(words);
    this.draft.insert(words);
  }

  async startParagraph(): Promise<void> {
    const { desk, draft } = this;
    const isBehindText = draft.text.charAt(draft.caret) === "\n";
    await desk.press("Enter");
    draft.startParagraph();
    if (!isBehindText || draft.levelAt(draft.caret) === 0) return;
    // Behind a title follows what its style says.
    const { caret } = draft;
    await this.acceptStructure();
    draft.select(caret);
  }

  async eraseSelected(key: string): Promise<void> {
    await this.desk.press(key);
    this.draft.eraseSelected();
  }

  // Finding a place

  /** Looks at another page now and then. */
  async lookAround(): Promise<void> {
    if (this.chance.share() < 0.3) await this.desk.turnPages(this.chance.share());
  }

  async goSomewhere(clickCount = 1): Promise<number> {
    await this.lookAround();
    return this.goTo(await this.findPlace(), clickCount);
  }

  async goTo(place: Place, clickCount = 1): Promise<number> {
    const { pos } = place;
    const { text } = this.draft;
    const around = `${text.slice(pos - 20, pos)}|${text.slice(pos, pos + 20)}`;
    this.desk.note(`clicks at ${pos}: ${JSON.stringify(around)}`);
    await this.desk.click(place, clickCount);
    const { start, end } = await this.desk.readSelection();
    if (clickCount === 1 && (start !== pos || end !== pos)) {
      this.desk.note(`has selected from ${start} to ${end}`);
    }
    // Where text runs to the left, one spot on the page can belong to several places, and a whole
    // pixel can lie nearer to the other side of a small space.
    const isSmall = start === end && start === pos - 1 && text.charAt(start) === " ";
    if (clickCount === 1 && (isSmall || LEFTWARD.test(around))) this.draft.select(start, end);
    else this.draft.select(pos);
    return this.draft.caret;
  }

  async goByArrows(to: number): Promise<void> {
    const from = this.draft.caret;
    const between = this.draft.text.slice(Math.min(from, to), Math.max(from, to));
    const objects = between.match(/[▣◆]/g) ?? []; // each is selected on the way
    const key = from < to ? "ArrowRight" : "ArrowLeft";
    const steps = between.replace(NO_STOPS, "").length + objects.length;
    await this.desk.press(key, steps);
    this.draft.select(to);
  }

  async findPlace(): Promise<Place> {
    for (let tries = 0; tries < 50; tries++) {
      const place = await this.lookFor((run) => isPlain(run) && !this.draft.isInControl(run.start));
      if (place) return place;
      await new Promise((resolve) => setTimeout(resolve, 50));
      if (tries % 10 === 9) await this.desk.turnPages(this.chance.share());
    }
    throw new Error("No text is in view");
  }

  /** A place in a run that is in view, if there is one like that. */
  async lookFor(isWanted: (run: PaintedRun) => boolean): Promise<Place | null> {
    const runs = await this.desk.readPainted();
    const wanted = runs.filter((run) => run.canBePressed && isWanted(run));
    if (wanted.length === 0) return null;
    const { start, end, text } = this.chance.pick(wanted);
    const pos = text === null ? start : start - 1 + this.chance.count(end - start + 1);
    return { pos, ...(await this.desk.findPoint(start, pos)) };
  }

  // Comparing

  /** Whether every word is where it was put: in the text that is edited and on the pages. */
  async check(): Promise<void> {
    const { desk, draft } = this;
    const found = await desk.readText();
    if (found !== draft.text) throw new Error(compareTexts(draft.text, found));
    if (desk.errors.length > 0) throw new Error(`The page says: ${desk.errors.join("\n")}`);
    checkPainted(await desk.readPainted(), draft.text);
  }

  /** After what has no single right outcome: the letters must be right, the rest is taken as it is. */
  async acceptStructure(): Promise<void> {
    const found = await this.desk.readText();
    const letters = (text: string) => text.replaceAll(NO_LETTERS, "");
    if (letters(this.draft.text) !== letters(found)) {
      throw new Error(compareTexts(letters(this.draft.text), letters(found)));
    }
    this.draft.text = found;
    this.draft.selection = null;
  }
}

/** Whether every letter that is painted has a position: a field has one, and a note shows its number. */
export const isPlain = ({ text, start, end }: PaintedRun) =>
  text?.length === end - start && !/^\d+$/.test(text);

function checkPainted(runs: readonly PaintedRun[], text: string): void {
  const pages = new Set(runs.map(({ page }) => page)); // the others are painted when they come near
  let last: PaintedRun | undefined;
  for (const run of runs.toSorted((a, b) => a.start - b.start)) {
    const expected = text.slice(run.start, run.end);
    if (isPlain(run) && run.text !== expected) {
      throw new Error(`Painted at ${run.start}: "${run.text}" for "${expected}"`);
    }
    const missing = last && run.page - last.page < 2 ? text.slice(last.end, run.start) : "";
    // The next cell begins beside this one, which may go on overleaf or have begun there.
    const isOverleaf =
      missing.includes("¦") && last && !(pages.has(last.page - 1) && pages.has(last.page + 1));
    if (/\w/.test(missing) && !isOverleaf) {
      throw new Error(`Not painted at ${last?.end}: "${missing}"`);
    }
    last = run;
  }
}
