/*
 * Runs the editor in one real browser page, which stays open for the whole run. A file goes in as
 * bytes, text goes in by mouse and keyboard, and the download is opened again as an archive, so
 * the check reaches from the file chooser to the saved XML.
 */
import { type Browser, chromium, type Page } from "playwright";
import { afterAll, beforeAll, expect, inject, test } from "vitest";
import { DocxArchive } from "../src/docx/save/DocxArchive";
import { makeDocx } from "../src/model/read/docxFixture";
import { toArrayBuffer } from "../src/model/read/parseDocx";
import { openBook, openEditor, saveBook } from "./book";
import { chromiumLaunch } from "./chromium";

let browser: Browser;
let page: Page;
beforeAll(async () => {
  browser = await chromium.launch(chromiumLaunch);
  page = await browser.newPage();
  await openEditor(page, inject("pageUrl"));
});
afterAll(() => browser.close());

const choose = (name: string, bytes: Uint8Array) =>
  openBook(page, { name, mimeType: "", buffer: Buffer.from(bytes) });

/**
 * The `w:rsid` attributes and the empty second paragraph mean nothing to the words; they are there
 * because the saved XML must contain them unchanged.
 */
const bodyWith = (words: string) =>
  `<w:p w:rsidR="00A1"><w:r><w:t>${words}</w:t></w:r></w:p><w:p w:rsidR="00A2" w:rsidP="00A3"/>`;

test("a file that cannot be read says why, and the next one is written on and saved", {
  timeout: 30_000,
}, async () => {
  // Three bytes make no archive, so reading fails before any content matters.
  await choose("letter.docx", new Uint8Array([1, 2, 3]));
  await page.getByText("the file is not a DOCX document").waitFor();

  await choose("book.docx", await makeDocx(bodyWith("In the beginning")));
  await page.locator(".layout-run", { hasText: "In the beginning" }).click();
  await page.keyboard.press("End");
  await page.keyboard.type(" was the word");
  await page.locator(".layout-run", { hasText: "In the beginning was the word" }).waitFor();

  const saved = await DocxArchive.open(await toArrayBuffer(await saveBook(page)));
  expect(await saved.read("word/document.xml")).toContain(
    bodyWith("In the beginning was the word"),
  );
});
