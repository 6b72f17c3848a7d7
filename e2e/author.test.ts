import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Frame } from "playwright";
import { expect, test } from "vitest";
import { DocxArchive } from "../src/docx/save/DocxArchive";
import { makeDocx } from "../src/model/read/docxFixture";
import { toArrayBuffer } from "../src/model/read/parseDocx";
import { makeHomeFolder, startApplication } from "./startApplication";

const FIRST_PAGE = ".layout-page";

test("an author signs in, writes on a novel, saves it, and finds every word the next day", {
  timeout: 180_000,
}, async () => {
  const home = makeHomeFolder();
  const manuscript = join(home, "the_tower.docx");
  writeFileSync(manuscript, await makeDocx("<w:p><w:r><w:t>The bell rang.</w:t></w:r></w:p>"));

  const first = await startApplication(home);
  await signIn(first.page);
  await first.page.getByRole("button", { name: "Upload" }).click();
  await first.chooseFile(manuscript);
  await first.page.getByRole("dialog").getByRole("button", { name: "Upload" }).click();
  await expectText(first.page, "The bell rang.");
  await first.window.keyboard.type("At noon. ");
  await first.page.getByRole("button", { name: "Save", exact: true }).click();
  await first.page.getByRole("button", { name: "Save version" }).click();
  await first.page.getByText("Saved as").waitFor();
  await first.page.getByRole("button", { name: "Close" }).click();
  await first.page.getByRole("button", { name: "Export", exact: true }).click();
  const copy = join(home, "copy.docx");
  await first.chooseFile(copy);
  await expect
    .poll(() => first.page.getByTitle("Unsaved changes", { exact: true }).count())
    .toBe(0);
  const saved = await DocxArchive.open(await toArrayBuffer(readFileSync(copy)));
  expect(await saved.read("word/document.xml")).toContain("At noon. The bell rang.");

  // The last letters are younger than any report of the editor.
  await first.window.keyboard.type("Today, ");
  await first.close();

  const second = await startApplication(home);
  await second.page.getByRole("button", { name: "Open" }).first().click();
  await expectText(second.page, "At noon. Today, The bell rang.");
  await second.close();
});

async function signIn(page: Frame): Promise<void> {
  await page.getByRole("textbox", { name: "Email" }).fill("ruth@example.org");
  await page.getByLabel("Password", { exact: true }).fill("a lamp in the tower");
  await page.getByLabel("Password", { exact: true }).press("Enter");
}

const expectText = (page: Frame, text: string) =>
  expect.poll(() => page.locator(FIRST_PAGE).first().textContent(), { timeout: 60_000 }).toBe(text);
