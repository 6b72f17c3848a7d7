/*
 * Runs the navigation sidebar in a real browser beside a real editor. Each test builds a document
 * from paragraphs, opens it and shows the sidebar, then compares its entries with the pages. The
 * long test goes on from step to step: later checks need the place and the text that earlier
 * clicks and keys have left.
 */
import "../../ui/theme.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import { PluginHost } from "../../editor/widget/plugins/PluginHost";
import { paragraph } from "../../editor/widget/widgetFixture";
import { makeDocx } from "../../model/read/docxFixture";
import { openRoot } from "../../ui/rootFixture";
import { createNavigationSidebarPlugin } from "./createNavigationSidebarPlugin";

const plugins = [createNavigationSidebarPlugin()];
const NEW_PAGE = "<w:pPr><w:pageBreakBefore/></w:pPr>";

/** Thirty small pages, with a chapter on every fifth. */
const BOOK = Array.from({ length: 30 }, (_, index) => {
  // Index 0 gives "Chapter 1" on page 1, index 5 "Chapter 2" on page 6, and index 25 "Chapter 6"
  // on page 26.
  const text = index % 5 === 0 ? `Chapter ${index / 5 + 1}` : `Text of page ${index + 1}`;
  return paragraph(text).replace("<w:r>", `${NEW_PAGE}<w:r>`);
});
// Both go in after the text of page 8 and have no page break, so this chapter begins in the middle
// of that page.
BOOK.splice(8, 0, paragraph("and so on"), paragraph("Chapter Halfway"));

async function openBook(pages: readonly string[]) {
  const { element, root } = await openRoot();
  // The size is in twentieths of a point: 450 by 300 points.
  const bytes = await makeDocx(
    `${pages.join("")}<w:sectPr><w:pgSz w:w="9000" w:h="6000"/></w:sectPr>`,
  );
  root.render(
    <PluginHost plugins={plugins}>
      <DocxEditor documentBuffer={bytes.buffer} />
    </PluginHost>,
  );
  await page.getByRole("button", { name: "Show Navigation" }).click();
  return element;
}

test("the pages of a short book look as they do, and its chapters begin where their headings are", async () => {
  // Four pages: the texts of 4 and 5, "Chapter 2" and the text of 7. The chapter thus begins on
  // page 3, and page 4 shows "Text of page 7".
  await openBook(BOOK.slice(3, 7));
  const picture = page.getByRole("button", { name: "Page 4", exact: true });
  await expect.element(picture, { timeout: 30_000 }).toHaveTextContent("Text of page 7");
  const line = picture.element().querySelector(".layout-line");
  // A button centres its text by default, which the picture inside it must not take over.
  expect(getComputedStyle(line!).textAlign).toBe("left");
  await page.getByRole("tab", { name: "Chapters" }).click();
  await expect.element(page.getByTitle("Chapter 2 (Pages 3-4)")).toBeVisible();
});

test("pages and chapters are shown, and lead to their place", async () => {
  const element = await openBook(BOOK);
  const firstPage = page.getByRole("button", { name: "Page 1", exact: true });
  await expect.element(firstPage, { timeout: 30_000 }).toHaveAttribute("aria-current", "true");
  await expect.element(firstPage).toHaveTextContent("Chapter 1");

  // That chapter's first page is far from the view: it is painted for its picture.
  await page.getByRole("tab", { name: "Chapters" }).click();
  const chapter = page.getByTitle("Chapter 6 (Pages 26-30)");
  await expect.element(chapter).toHaveTextContent("Pages 26–30");
  await chapter.click();
  await expect.element(chapter).toHaveAttribute("aria-current", "true");
  const shown = element.querySelector("[data-page-number='26']")?.getBoundingClientRect();
  expect(shown?.top).toBeLessThan(200);
  // The picture comes some time after the click, so it is asked for repeatedly.
  await expect
    .poll(() => chapter.element().querySelector(".layout-page")?.textContent)
    .toContain("Chapter 6");

  await page.getByTitle("Chapter Halfway (Pages 8-10)").click();
  const view = element.querySelector(".docx-editor__scroller")!;
  const heading = [...view.querySelectorAll(".layout-line")].find(
    ({ textContent }) => textContent === "Chapter Halfway",
  );
  const distance = heading!.getBoundingClientRect().top - view.getBoundingClientRect().top;
  // A precision of -1 allows less than 5 pixels either way. The heading itself has to be near the
  // top, not just its page.
  expect(distance).toBeCloseTo(24, -1);
  await chapter.click();

  // The keyboard has stayed in the text, and the caret has come along.
  await userEvent.keyboard("{End}, in which it rains");
  const lastChapter = page.getByTitle("Chapter 6, in which it rains (Pages 26-30)");
  await expect.element(lastChapter).toHaveAttribute("aria-current", "true");

  (lastChapter.element() as HTMLElement).focus();
  // Two rows up from Chapter 6 is Chapter 4, as 5 lies between. Enter goes there, and what is
  // typed after Escape lands at the end of its heading.
  await userEvent.keyboard("{ArrowUp}{ArrowUp}{Enter}{Escape}{End}: Fog");
  await expect.element(page.getByTitle("Chapter 4: Fog (Pages 16-20)")).toBeVisible();
});
