import type { Page } from "playwright";
import { readNotes } from "./typeAt";

const CALM_MS = 1000;

const press = (key: string) => (page: Page) => page.keyboard.press(key);

const click = (name: string) => (page: Page) => page.getByRole("button", { name }).first().click();

/** Any entry of a list but the one that holds. */
const pick = (list: string) => async (page: Page) => {
  await page.getByRole("combobox", { name: list }).click();
  await page.getByRole("option", { selected: false }).first().click();
};

/** Done one after the other, with the caret in the middle of the book at first. */
const ACTS: Readonly<Record<string, (page: Page) => Promise<void>>> = {
  "Find opens": press("Control+f"),
  "Find closes": press("Escape"),
  "all is selected": press("Control+a"),
  "Find opens for all": press("Control+f"),
  "Find closes again": press("Escape"),
  "a link for all opens": press("Control+k"),
  "it closes": press("Escape"),
  "the book begins": press("Control+Home"),
  "all is selected there": press("Control+a"),
  "a comment on all opens": click("Add comment"),
  "it is given up": press("Escape"),
  "all is selected again": press("Control+a"),
  // Where some text is bold already, the key takes that away at first.
  "nothing is bold": press("Control+b"),
  "all is bold": press("Control+b"),
  "that is undone": press("Control+z"),
  "all gets another font": pick("Select font family"),
  "all gets another size": click("Increase font size"),
  "all gets another style": pick("Select paragraph style"),
  "all is cut": press("Control+x"),
  "the cut is undone": press("Control+z"),
  "all is pasted": async (page) => {
    await page.keyboard.press("Control+a");
    await page.keyboard.press("Control+v");
  },
  "the paste is undone": press("Control+z"),
  "a word is replaced everywhere": async (page) => {
    await page.keyboard.press("Control+h");
    await page.getByRole("textbox", { name: "Find" }).fill("the");
    await page.keyboard.press("Enter");
    await page.getByRole("textbox", { name: "Replace" }).fill("that");
    await page.getByRole("button", { name: "Replace All" }).click();
  },
  "that is undone too": press("Control+z"),
};

/** What an author does to a whole book, and for how long the page stands still then at most. */
export async function* changeBook(page: Page): AsyncGenerator<[act: string, haltMs: number]> {
  for (const [act, run] of Object.entries(ACTS)) {
    await page.evaluate("bench.longest = 0");
    await run(page);
    await waitUntilCalm(page);
    yield [act, (await readNotes(page)).longest];
  }
}

/** The page answers only when it no longer stands still, and hears of that a little later. */
async function waitUntilCalm(page: Page): Promise<void> {
  for (let calm = 0; calm < CALM_MS; ) {
    await page.waitForTimeout(CALM_MS - calm);
    calm = await page.evaluate("performance.now() - bench.haltedUntil");
  }
}
