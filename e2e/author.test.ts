/*
 * Takes one generated manuscript through upload, editing, versions, export, restoring, a new page
 * size and analysis, then closes the program and reads the book after a second start. Each step
 * builds on the text that the one before it left, so their order matters. Both starts share a home
 * folder, which is how the second finds the words and the theme of the first.
 */
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Frame } from "playwright";
import { expect, test } from "vitest";
import { DocxArchive } from "../src/docx/save/DocxArchive";
import { makeDocx } from "../src/model/read/docxFixture";
import { toArrayBuffer } from "../src/model/read/parseDocx";
import { readBook } from "./readBook";
import { signIn } from "./signIn";
import { makeHomeFolder, startApplication } from "./startApplication";

/** Longer than what is on the screen. */
const PARAGRAPHS = Array.from(
  { length: 300 },
  (_, index) => `Anna met Bruno in Lisbon on day ${index}. “Anna stays in Lisbon,” said Bruno.`,
);
/**
 * The form in which `readBook` is expected to give the text: a newline between paragraphs, none at
 * the end.
 */
const NOVEL = PARAGRAPHS.join("\n");

test("an author signs in, works on a novel for a week, and finds every word at its end", {
  timeout: 180_000,
}, async () => {
  const home = makeHomeFolder();
  const manuscript = join(home, "the_tower.docx");
  // The texts go into the XML unescaped, which works as long as they contain no "<" or "&".
  const body = PARAGRAPHS.map((text) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`);
  writeFileSync(manuscript, await makeDocx(body.join("")));

  const first = await startApplication(home);
  const { page, window } = first;
  // Without `exact`, "Save" would also match "Save version".
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  const choose = async (label: string, option: string) => {
    await page.getByRole("combobox", { name: label }).click();
    await page.getByRole("option", { name: option }).click();
  };
  const saveVersion = async (name: string) => {
    await press("Save");
    await page.getByRole("textbox", { name: "Version name" }).fill(name);
    await press("Save version");
    // The message is awaited before the dialog is closed, so that the version exists when the next
    // step begins.
    await page.getByText(`Saved as “${name}”`).waitFor();
    await press("Close");
  };

  await signIn(page);
  await press("Upload");
  await first.chooseFile(manuscript);
  // The search is limited to the dialog, since the button that opened it has the same name.
  await page.getByRole("dialog").getByRole("button", { name: "Upload" }).click();
  await expectText(page, NOVEL);
  // Nothing is clicked first: the words must land at the very start of the book, where the caret
  // is expected after opening.
  await window.keyboard.type("At noon. ");
  await saveVersion("Monday");

  await press("Export");
  const copy = join(home, "copy.docx");
  await first.chooseFile(copy);
  await expect.poll(() => existsSync(copy)).toBe(true);
  const saved = await DocxArchive.open(await toArrayBuffer(readFileSync(copy)));
  // The typed words and the old paragraph must stand together, with no markup between them.
  expect(await saved.read("word/document.xml")).toContain(`At noon. ${PARAGRAPHS[0]}`);

  // What replaces Tuesday's words keeps them as a version.
  await window.keyboard.type("A mistake. ");
  await press("Save");
  const versions = page.getByRole("listitem");
  await versions.filter({ hasText: "Monday" }).getByRole("button", { name: "Restore" }).click();
  await page.getByText("Restored to your draft").waitFor();
  await press("Close");
  // "A mistake. " was typed after Monday's version, so it must be gone while "At noon. " stays.
  await expectText(page, `At noon. ${NOVEL}`);

  await press("Page Setup");
  await choose("Page size", "A5");
  await press("Apply");
  await press("Confirm");
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // A new page size lays the book out again but must not change a word of it.
  await expectText(page, `At noon. ${NOVEL}`);
  await saveVersion("Thursday");

  await press("Run Analysis");
  await press("Confirm & Run");
  await page.getByRole("dialog").getByText("100%").waitFor();
  for (const key of ["Tab", "Enter"]) await window.keyboard.press(key);
  await page.getByRole("region", { name: "Codex" }).getByText("Bruno").waitFor();
  await press("World Map");
  // The name can stand in several places at once; `last` picks the final one in document order,
  // where a plain locator would fail on more than one.
  await page.getByText("Bruno").last().waitFor();
  await press("Close");

  await press("Settings");
  await choose("Display Theme", "Dark");
  await press("Save Preferences");

  // The last letters are younger than any report of the editor.
  await page.locator(".layout-page").first().click();
  // The click puts the caret somewhere on the first page; this key moves it to the start, so that
  // the book then begins "Today, At noon. Anna met".
  await window.keyboard.press("Control+Home");
  await window.keyboard.type("Today, ");
  // This waits until the program has ended, so the second start does not meet one that still runs
  // in the same home folder.
  await first.close();

  const second = await startApplication(home);
  await second.page.getByRole("button", { name: "Open" }).first().click();
  await expectText(second.page, `Today, At noon. ${NOVEL}`);
  expect(await second.page.locator("html").getAttribute("data-theme")).toBe("dark");
  await second.close();
});

/**
 * Compares the whole text again and again for up to a minute, so a book that is still loading is
 * not yet a failure.
 */
const expectText = (page: Frame, text: string) =>
  expect.poll(() => readBook(page), { timeout: 60_000 }).toBe(text);
