import type { Page } from "playwright";

// What the tests and the measuring scripts do with a book in the bare editor.

type BookFile = string | { name: string; mimeType: string; buffer: Buffer };

/** Shows the editor alone, without sign-in and service. */
export async function openEditor(page: Page, url: string): Promise<void> {
  await page.addInitScript(() => {
    window.QUILLDESK_PARITY_MODE = true;
  });
  await page.goto(url);
  await page.waitForFunction(() => window.__QUILLDESK_PARITY_READY__);
}

/** Comes back when the editor has the file, which is before it shows it. */
export async function openBook(page: Page, book: BookFile): Promise<void> {
  const chooser = await page.evaluateHandle(() => {
    const input = document.createElement("input");
    input.type = "file";
    return input;
  });
  await chooser.setInputFiles(book);
  await chooser.evaluate(async ({ files }) => {
    const [file] = files ?? [];
    if (!file) throw new Error("No book was chosen.");
    const buffer = new Uint8Array(await file.arrayBuffer());
    window.DesktopBridge = {
      readFilePath: async () => {
        performance.mark("book given");
        return { name: file.name, buffer };
      },
      paritySaveAs: async (bytes, path) => {
        performance.mark("book saved");
        const link = document.createElement("a");
        link.href = URL.createObjectURL(new Blob([bytes as BlobPart]));
        link.download = path;
        link.click();
        return { ok: true, path, bytes: bytes.byteLength };
      },
    };
    // It waits for the text, or for the next book. Whoever calls us looks at the page itself.
    window.__quilldesk_parity?.open(file.name).catch(() => {});
  });
}

/** The bytes that a save gives. */
export async function saveBook(page: Page): Promise<Buffer> {
  const download = page.waitForEvent("download");
  await page.evaluate(() => {
    performance.mark("save begun");
    return window.__quilldesk_parity?.save("book.docx");
  });
  return Buffer.concat(await (await (await download).createReadStream()).toArray());
}
