import type { Page } from "playwright";

// What the tests and the measuring scripts do with a book on the page, whatever its buttons are.

export type BookFile = string | { name: string; mimeType: string; buffer: Buffer };

/** Comes back when the page has the file, which is before it shows it. */
export async function openBook(page: Page, book: BookFile): Promise<void> {
  await page.locator("input[accept='.docx']").setInputFiles(book);
}

/** The bytes that a save gives. */
export async function saveBook(page: Page): Promise<Buffer> {
  const download = page.waitForEvent("download");
  await page.getByRole("button", { name: "Save", exact: true }).click();
  return Buffer.concat(await (await (await download).createReadStream()).toArray());
}
