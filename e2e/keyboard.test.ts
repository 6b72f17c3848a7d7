import { setTimeout as wait } from "node:timers/promises";
import type { Frame, Page } from "playwright";
import { expect, test } from "vitest";
import { signIn } from "./signIn";
import { makeHomeFolder, startApplication } from "./startApplication";

/** These leave the book, take its text away, or have the system ask for something. */
const LEADS_ELSEWHERE =
  /Bookshelf|Log out|Export|Print|Image|Download|Restore|Publish|Run Analysis|^Save version$/;
const CONTROLS = "button:enabled, [role='combobox'], [role='option'], [role='tab']";
const LAYERS = "[role='dialog'], [role='menu'], [role='listbox']";
const OPENS_MS = 100;
/** More than anything that is tried at once can be undone in. */
const MOST_STEPS = 8;

test("whatever the author has opened or pressed, the next keys write at the caret, in view", {
  timeout: 600_000,
}, async () => {
  const program = await startApplication(makeHomeFolder());
  const { page, window } = program;
  await signIn(page);
  await page.getByRole("rowheader", { name: "Slack Water" }).click();
  await page.locator(".layout-run").first().waitFor();

  const desk = new Desk(page, window.keyboard);
  const failures: string[] = [];
  const closeAndType = async (...pressed: string[]) => {
    await desk.closeAll();
    // On a busy computer, something may open only now, and have the keys by right.
    const isWritten = (await desk.takesKeys()) || ((await desk.closeAll()) && desk.takesKeys());
    if (!(await isWritten)) failures.push(pressed.join(" > "));
    await desk.undoAll();
  };
  // Panels that open on the way bring more of them.
  for (let control = await desk.findNext(); control; control = await desk.findNext()) {
    await desk.putCaret();
    await desk.press(control);
    const parts = await desk.listControls(LAYERS);
    await closeAndType(control);
    for (const part of parts.values()) {
      await desk.putCaret();
      await desk.press(control);
      await desk.press(part, LAYERS);
      await closeAndType(control, part);
    }
    if (parts.size === 0) continue;
    await desk.press(control, "body", "Enter");
    await closeAndType(control, "Enter");
  }
  for (const [menu, item] of [
    ["File", "Save"],
    ["View", "Page Setup…"],
    ["View", "Zoom In"],
  ] as const) {
    await desk.putCaret();
    await program.chooseMenuItem(menu, item);
    await wait(OPENS_MS);
    await closeAndType(menu, item);
  }
  expect(failures).toEqual([]);
});

/** The editing screen, as someone sees it who tries all that can be pressed. */
class Desk {
  private marks = 0;
  private readonly tried = new Set<string>();

  constructor(
    private readonly page: Frame,
    private readonly keyboard: Page["keyboard"],
  ) {}

  /** The name of a control that was never pressed. */
  async findNext(): Promise<string | undefined> {
    const controls = await this.listControls("body");
    const [kind, name] = [...controls].find(([kind]) => !this.tried.has(kind)) ?? [];
    if (kind) this.tried.add(kind);
    return name;
  }

  /** Names by kind. Of those that look alike and do alike, such as colours or the rows of a list, one is enough. */
  async listControls(within: string): Promise<Map<string, string>> {
    const controls = await this.page.evaluate(
      ([within, selector]) => {
        const root = [...document.querySelectorAll(within!)].findLast((e) => e.checkVisibility());
        return [...(root?.querySelectorAll<HTMLElement>(selector!) ?? [])]
          .filter((element) => element.checkVisibility() && element.ariaDisabled !== "true")
          .map((element) => ({
            name: element.ariaLabel || element.textContent,
            isAlone: element.matches(".top-bar *, [role='toolbar'] *, [role='menuitem']"),
            look: `${element.tagName} ${element.className}`,
          }));
      },
      [within, CONTROLS],
    );
    return new Map(
      controls
        .filter(({ name }) => name && !LEADS_ELSEWHERE.test(name))
        .map(({ name, isAlone, look }) => [isAlone ? name : look, name]),
    );
  }

  /** Into a line of the text, from wherever the keyboard is. */
  async putCaret(): Promise<void> {
    const lines = this.page.locator(".docx-editor__scroller .layout-paragraph > .layout-line");
    await lines
      .filter({ hasText: /.{50}/ })
      .nth(40)
      .click({ position: { x: 60, y: 8 } });
  }

  async press(name: string, within = "body", key?: "Enter"): Promise<void> {
    const control = await this.page.evaluateHandle(
      ([name, within, selector]) => {
        const root = [...document.querySelectorAll(within!)].findLast((e) => e.checkVisibility());
        return [...(root?.querySelectorAll<HTMLElement>(selector!) ?? [])].find(
          (element) =>
            element.checkVisibility() && (element.ariaLabel || element.textContent) === name,
        );
      },
      [name, within, CONTROLS],
    );
    const element = control.asElement();
    if (key) {
      await element?.focus();
      await this.keyboard.press(key);
    }
    // What was pressed before may have taken it away.
    else await element?.click({ timeout: 2000 }).catch(() => {});
    await wait(OPENS_MS);
  }

  /** Whether there was anything to close. */
  async closeAll(): Promise<boolean> {
    const layers = this.page.locator(LAYERS).filter({ visible: true });
    const closer = this.page.getByRole("button", { name: /^(Cancel|Close|Dismiss)/ });
    const before = await layers.count();
    for (let left = before; left > 0; left = await layers.count()) {
      await this.keyboard.press("Escape");
      if ((await layers.count()) === left) await closer.last().click();
    }
    return before > 0;
  }

  /** So that the text stays as large and as long as it is. */
  async undoAll(): Promise<void> {
    for (let step = 0; step < MOST_STEPS; step++) await this.keyboard.press("Control+z");
  }

  /** The first ones are no letters: those find their way more easily. */
  async takesKeys(): Promise<boolean> {
    const mark = `x${++this.marks}x`;
    for (const key of ["Space", "ArrowLeft"]) await this.keyboard.press(key);
    await this.keyboard.type(mark);
    return this.page.waitForFunction(isWrittenInView, `${mark} `, { timeout: 5000 }).then(
      () => true,
      () => false,
    );
  }
}

/** Runs in the page. The caret stands on the line of these words, and can be seen. */
function isWrittenInView(words: string): boolean {
  const lines = [...document.querySelectorAll(".layout-page-content .layout-line")];
  const written = lines.find(({ textContent }) => textContent.includes(words));
  const line = written?.getBoundingClientRect();
  const caret = document.querySelector(".selection-overlay__caret")?.getBoundingClientRect();
  const view = document.querySelector(".docx-editor__scroller")?.getBoundingClientRect();
  if (!line || !caret || !view) return false;
  const isOnLine = caret.top < line.bottom && caret.bottom > line.top;
  return isOnLine && caret.top >= view.top && caret.bottom <= view.bottom;
}
