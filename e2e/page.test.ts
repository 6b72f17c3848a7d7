/*
 * Opens the built page in Chromium without the shell, at an address that the test run provides.
 * Both tests share one browser, and each takes a page of its own.
 */
import { type Browser, chromium } from "playwright";
import { afterAll, beforeAll, expect, inject, test } from "vitest";
import { openEditor } from "./book";
import { chromiumLaunch } from "./chromium";

let browser: Browser;
beforeAll(async () => {
  // Authors' browsers keep a page that was left; the test tool's own would not.
  const ignoreDefaultArgs = ["--disable-back-forward-cache"];
  // A list here drops only the default arguments it names; the others stay.
  browser = await chromium.launch({ ...chromiumLaunch, ignoreDefaultArgs });
});
afterAll(() => browser.close());

test("the built page opens without an error and lays text out in the served fonts", async () => {
  const page = await browser.newPage();
  // The listeners are in place before the page opens, so that errors during loading count too.
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(error.message));
  page.on("console", (message) => {
    if (message.type() === "error") errors.push(message.text());
  });

  await openEditor(page, inject("pageUrl"));
  await page.addStyleTag({
    url: "css2?family=Tinos:ital,wght@0,400;0,700;1,400;1,700&display=swap",
  });
  const faces = await page.evaluate(() => document.fonts.load("italic 700 16px Tinos"));
  const widths = await page.evaluate(async () => {
    const context = new OffscreenCanvas(1, 1).getContext("2d");
    const measure = async (font: string) => {
      await document.fonts.load(font);
      if (context) context.font = font;
      return context?.measureText("An old document").width;
    };
    return [await measure("16px Times"), await measure("16px Tinos")];
  });

  expect(faces).toHaveLength(1);
  // Widths that differ by less than 0.05 show that text in Times takes the same room as in Tinos.
  expect(widths[0]).toBeCloseTo(widths[1] ?? 0, 1);
  expect(errors).toEqual([]);
});

test("a page that was left holds back no unsent words", async () => {
  const page = await browser.newPage();
  // The different query makes the second address a real navigation, so the first page is left.
  // Locks belong to the origin: the query would also list one that the page left behind still
  // holds.
  for (const search of ["?first", "?next"]) {
    await page.goto(inject("pageUrl") + search);
    const locks = await page.evaluate(async () => (await navigator.locks.query()).held);
    expect(locks).toHaveLength(1);
  }
});
