import type { Frame, Page } from "playwright";

const TYPED = "and so it went on for a while, until nobody knew any more ".repeat(2).slice(0, 100);
/** As quick writers type. */
const KEY_INTERVAL_MS = 80;
const FRAME_MS = 17;

/** What `benchPage.js` notes in the page. */
export interface Notes {
  givenAt: number;
  firstPageAt: number;
  lastPageAt: number;
  pages: number;
  keys: number[];
  reports: number[];
  saveBegunAt: number;
  savedAt: number;
  longest: number;
}

export const readNotes = (page: Page | Frame): Promise<Notes> => page.evaluate("bench");

/**
 * Goes to a share of the book, puts the caret into a line there and types. The editor may lie in a
 * frame of the window.
 */
export async function typeAt(
  window: Page,
  share: number,
  editor: Page | Frame = window,
): Promise<Notes> {
  await editor.evaluate((share) => {
    const pages = document.querySelectorAll(".layout-page[data-page-index]");
    pages[Math.round((pages.length - 1) * share)]?.scrollIntoView();
  }, share);
  await editor.waitForTimeout(300);
  const run = await editor.evaluateHandle(() => {
    const middle = innerHeight / 3; // pages end with white now and then
    const distanceTo = (run: Element) => Math.abs(run.getBoundingClientRect().top - middle);
    // The panel at the side has pictures of pages, with the same elements.
    const runs = document.querySelectorAll(
      ".paged-editor__pages .layout-page-content .layout-run-text",
    );
    return [...runs].reduce((a, b) => (distanceTo(a) < distanceTo(b) ? a : b));
  });
  await run.click({ force: true }); // an overlay may lie above it
  await editor.waitForTimeout(300);
  await editor.evaluate("bench.keys = []; bench.reports = []");
  for (const [index, key] of [...TYPED].entries()) {
    await window.keyboard.press(key);
    // An author's keys come at any time between two frames.
    await editor.waitForTimeout(KEY_INTERVAL_MS + ((index * 7) % FRAME_MS));
  }
  await editor.waitForTimeout(500);
  return readNotes(editor);
}
