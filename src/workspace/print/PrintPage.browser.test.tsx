/*
 * Renders the print page from a DOCX in memory and waits for the root element's `data-print` to
 * say how it ended. The document is served through an object URL, so the page fetches it as it
 * would any other address.
 */
import { expect, onTestFinished, test } from "vitest";
import { makeDocx } from "../../model/read/docxFixture";
import { openRoot } from "../../ui/rootFixture";
import { PrintPage } from "./PrintPage";

const { dataset } = document.documentElement;

async function print(docx: Uint8Array<ArrayBuffer>) {
  const { element, root } = await openRoot();
  const address = URL.createObjectURL(new Blob([docx]));
  onTestFinished(() => URL.revokeObjectURL(address));
  // The attribute sits on the root element and outlives a test, so the poll below could otherwise
  // end at once on the state left by the one before.
  delete dataset.print;
  root.render(<PrintPage address={address} />);
  await expect.poll(() => dataset.print, { timeout: 30_000 }).toMatch(/ready|failed/);
  return element;
}

test("all pages of a long book are there, and nothing else", async () => {
  // Every chapter starts with a page break, so 40 chapters must give 40 pages with one line on
  // each.
  const chapters = Array.from(
    { length: 40 },
    (_, index) =>
      `<w:p><w:pPr><w:pageBreakBefore/></w:pPr><w:r><w:t>Chapter ${index + 1}.</w:t></w:r></w:p>`,
  );
  const element = await print(await makeDocx(chapters.join("")));
  const pages = [...element.querySelectorAll(".layout-page")].map((page) => page.textContent);
  expect(pages).toEqual(chapters.map((_, index) => `Chapter ${index + 1}.`));
  expect(element.textContent).toContain("@page { margin: 0; size: 8.5in 11in; }");
});

test("a manuscript that can't be read is reported", async () => {
  // Nine zero bytes can be fetched but are no ZIP archive, so it is the reading that fails.
  await print(new Uint8Array(9));
  expect(dataset.print).toBe("failed");
  expect(dataset.printError).toBeTruthy();
});
