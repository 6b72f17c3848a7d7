/*
 * Drives the whole widget in a real browser: each test opens a book made in memory, acts through
 * keys, the mouse or the widget's handle, and then looks at the screen or at the parts of the
 * saved file. Much of it settles later, so the tests wait for visible text, poll, or pause before
 * they go on. The text appears before the rest of a long book has arrived, and several tests
 * depend on that gap.
 */
import "../../ui/tokens.css";
import { Plugin } from "prosemirror-state";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { Document } from "../../model/document";
import { makeDocx } from "../../model/read/docxFixture";
import { isArrival } from "../schema/base/arrivingText";
import { copyPages } from "./page/printPages";
import { openWidget, paragraph } from "./widgetFixture";

/**
 * Width and height are in twips, 1440 to the inch. The undo test expects this 9000 back.
 */
const SECTION = '<w:sectPr><w:pgSz w:w="9000" w:h="6000"/></w:sectPr>';
const book = async (text: string) => (await makeDocx(paragraph(text) + SECTION)).buffer;
const MAIN_PART = "word/document.xml";
/**
 * The loose comparison catches both null and undefined, so no focus at all also gives false.
 */
const hasHeaderFocus = () => document.activeElement?.closest(".hf-editor-pm") != null;

test("another book takes the place of the first, and a save meanwhile means it", async () => {
  const onError = vi.fn<(error: Error) => void>();
  const desk = await openWidget({ documentBuffer: await book("First"), onError });
  // Nothing is open yet, so the handle itself answers null.
  expect(await desk.handle.save()).toBeNull();
  await desk.seesText("First");
  await userEvent.keyboard("My ");
  expect((await desk.save())?.get(MAIN_PART)).toContain("My First");

  desk.show({ documentBuffer: await book("Second"), onError });
  // The first book is gone at once, so that nobody takes it for the second.
  expect(desk.handle.getDocument()).toBeNull();
  expect((await desk.save())?.get(MAIN_PART)).toContain(">Second<");
  expect(onError).not.toHaveBeenCalled();

  // Nine zero bytes are no zip archive, so reading must fail.
  desk.show({ documentBuffer: new ArrayBuffer(9), onError });
  expect(await desk.handle.save()).toBeNull();
  await expect.element(page.getByText("Failed to parse DOCX:")).toBeVisible();
  // One failure is reported once, and the book before it doesn't come back.
  expect([desk.handle.getAgent(), onError.mock.calls.length]).toEqual([null, 1]);
});

test("undo and redo go through text and page setup in their order", async () => {
  const desk = await openWidget({ documentBuffer: await book("road") });
  await desk.seesText("road");
  // Text and page width in one string, so that a step in the wrong history shows up as well.
  const readBoth = () => {
    const text = desk.handle.getEditorRef()?.getState()?.doc.textContent;
    return `${text} ${desk.handle.getPageSize().width}`;
  };
  // One letter each: typed slowly, a word would be several steps.
  await userEvent.keyboard("b");
  // The new size stands between two letters and keeps them from being joined into one step.
  desk.handle.setPageSize(8000, 6000);
  await userEvent.keyboard("-");
  const press = async (keys: string) => {
    await userEvent.keyboard(keys);
    return readBoth();
  };
  const undo = "{Control>}z{/Control}";
  const redo = "{Control>}y{/Control}";
  // Three steps were made: "b", the width 8000, and "-". Undo takes them back from the last:
  // "broad 8000", "broad 9000", "road 9000".
  expect(readBoth()).toBe("b-road 8000");
  expect(await press(undo)).toBe("broad 8000");
  await desk.pause(); // the editor reports the text, which is no new change
  expect(await press(undo)).toBe("broad 9000");
  expect(await press(undo)).toBe("road 9000");
  // Redo must survive the pause too; a text reported as a new change would have cleared it.
  await desk.pause();
  expect(await press(redo)).toBe("broad 9000");
  expect(await press(redo)).toBe("broad 8000");
  expect(await press(redo)).toBe("b-road 8000");
  await expect.element(page.getByRole("button", { name: "Undo" })).toBeEnabled();
  // All three steps are back, so there is something to undo and nothing to redo.
  await expect.element(page.getByRole("button", { name: "Redo" })).toBeDisabled();
});

test("a header is made, written and kept where the author opens it", async () => {
  const onChange = vi.fn<(document: Document) => void>();
  const desk = await openWidget({ documentBuffer: await book("Text"), onChange });
  await desk.seesText("Text");
  const header = page.elementLocator(desk.element.querySelector(".layout-page-header")!);
  const footer = page.elementLocator(desk.element.querySelector(".layout-page-footer")!);
  // An empty header has little to hit, and force skips the browser driver's checks before the
  // click.
  await header.dblClick({ force: true });
  await expect.poll(hasHeaderFocus).toBe(true);
  // Opening the header may have reported a change; from here on only the typing counts.
  onChange.mockClear();
  await userEvent.keyboard("Ruth Valdane");
  // Also while it is open, and without closing it.
  expect(onChange).toHaveBeenCalled();
  expect((await desk.save())?.get("word/header1.xml")).toContain("Ruth Valdane");
  await desk.pause();
  await footer.dblClick({ force: true });
  // The header's words must stay on the page when the author goes on to the footer.
  await desk.seesText("Ruth Valdane");
  const openFooter = page.getByRole("textbox", { name: "Footer" });
  await expect.element(openFooter).toHaveFocus();
  // From a button in the toolbar, Tab must lead back into the open footer and not into the text of
  // the page.
  desk.element.querySelector<HTMLElement>("[role='toolbar'] button:enabled")?.focus();
  await userEvent.tab();
  await expect.element(openFooter).toHaveFocus();
  await desk.pause();
  onChange.mockClear();

  // A click into the text closes the footer. It stayed empty, so it leaves neither a change nor a
  // part in the file.
  await userEvent.click(desk.element.querySelector(".layout-run-text")!);
  expect(desk.element.querySelector(".hf-inline-editor")).toBeNull();
  expect(onChange).not.toHaveBeenCalled(); // nothing was written into the footer
  const saved = await desk.save();
  expect([saved?.has("word/header1.xml"), saved?.has("word/footer1.xml")]).toEqual([true, false]);
});

test("a list of another book is pasted into a header with its numbers and without its notes", async () => {
  // Makes a book with one list paragraph. Both books use numId 1, each with a format of its own,
  // so that the pasted list collides with the one that is there.
  const list = (text: string, format: string) =>
    makeDocx(
      paragraph(text).replace(
        "<w:r>",
        '<w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr><w:r>',
      ),
      {
        "word/_rels/document.xml.rels":
          '<Relationships><Relationship Id="rId1" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/numbering" Target="numbering.xml"/></Relationships>',
        "word/numbering.xml": `<w:numbering xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main">
          <w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:numFmt w:val="${format}"/></w:lvl></w:abstractNum>
          <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:numbering>`,
      },
    );
  // One DataTransfer serves both events and so carries the copy from the first book to the second,
  // without the system's clipboard.
  const clipboardData = new DataTransfer();
  const use = (name: string) =>
    document.activeElement?.dispatchEvent(
      new ClipboardEvent(name, { clipboardData, bubbles: true, cancelable: true }),
    );
  // It closes the text element and opens it again, which puts the note's reference beside the text
  // in the same run.
  const withNote = 'Other</w:t><w:footnoteReference w:id="2"/><w:t>';
  const desk = await openWidget({ documentBuffer: (await list(withNote, "upperRoman")).buffer });
  await desk.seesText("Other");
  await userEvent.keyboard("{Control>}a{/Control}");
  use("copy");
  desk.show({ documentBuffer: (await list("Text", "bullet")).buffer });
  await desk.seesText("Text");
  await userEvent.dblClick(desk.element.querySelector(".layout-page-header")!, { force: true });
  await expect.poll(hasHeaderFocus).toBe(true);
  use("paste");
  const saved = await desk.save();
  const header = saved?.get("word/header1.xml");
  // Number 1 belongs to the bullets of the second book, so the pasted list must get 2 and bring
  // its Roman format along.
  expect(header).toContain('<w:numId w:val="2"/>');
  // The note itself stays behind in the other book, and a reference to it would point nowhere.
  expect(header).not.toContain("footnoteReference");
  expect(saved?.get("word/numbering.xml")).toContain("upperRoman");
});

test("an open header shows the number of its page, and not the one in the file", async () => {
  // Numbering starts at 7, while the field has 412 stored as its last result; only the 7 is right
  // for the first page.
  const docx = await makeDocx(
    `${paragraph("Text")}<w:sectPr><w:headerReference w:type="default" r:id="rId1"/>
     <w:pgNumType w:start="7"/></w:sectPr>`,
    {
      "word/_rels/document.xml.rels":
        '<Relationships><Relationship Id="rId1" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/header" Target="header1.xml"/></Relationships>',
      "word/header1.xml": `<w:hdr><w:p><w:fldSimple w:instr=" PAGE ">
        <w:r><w:t>412</w:t></w:r></w:fldSimple></w:p></w:hdr>`,
    },
  );
  const desk = await openWidget({ documentBuffer: docx.buffer });
  await desk.seesText("7");
  await userEvent.dblClick(desk.element.querySelector(".layout-page-header")!, { force: true });
  await expect.element(page.getByRole("textbox", { name: "Header" })).toHaveTextContent("7");
});

test("the words in an open header outlive a print, and the page on which it was opened", async () => {
  const docx = await makeDocx(paragraph("A line.").repeat(900) + SECTION);
  const desk = await openWidget({ documentBuffer: docx.buffer });
  // This collection is live: its length and entries follow the pages as they come and go.
  const pages = desk.element.getElementsByClassName("layout-page");
  await expect.poll(() => pages.length).toBeGreaterThan(30);
  [...pages].at(-1)?.scrollIntoView();
  // Looks anew each time, since the last page may be replaced or filled later.
  const findHeader = () => [...pages].at(-1)?.querySelector(".layout-page-header");
  await expect.poll(findHeader).toBeTruthy();
  await userEvent.dblClick(findHeader()!, { force: true });
  await expect.poll(hasHeaderFocus).toBe(true);
  await userEvent.keyboard("Ruth");

  copyPages(desk.element.querySelector(".paged-editor__pages")!);
  desk.handle.scrollToPage(1);
  // Pages far from the view are emptied. Waiting for this one makes sure that the view has really
  // moved before the typing goes on.
  await expect.poll(() => pages[15]?.childElementCount).toBe(0);
  desk.handle.setZoom(1.1);
  await userEvent.keyboard(" Valdane");
  const { dispatch, getState } = desk.handle.getEditorRef()!;
  // The first paragraph takes positions 0 to 9: seven characters and its two borders. Deleting
  // from 9 leaves just this one, and the page on which the header was opened is gone.
  dispatch(getState()!.tr.delete(9, getState()!.doc.content.size));
  await expect.poll(() => pages.length).toBe(1);
  await userEvent.keyboard("!");
  // The words were typed in three parts, before the scroll, after it and after the deletion, and
  // none may be missing.
  expect((await desk.save())?.get("word/header1.xml")).toContain("Ruth Valdane!");
});

test("who prints while a long text is still arriving gets all of it", async () => {
  const sheet = document.body.appendChild(document.createElement("iframe"));
  onTestFinished(() => sheet.remove());
  // The print goes into a frame of this page, where the test can read it and no window opens.
  vi.spyOn(window, "open").mockReturnValue(sheet.contentWindow);
  const docx = await makeDocx(`${paragraph("A line.").repeat(3000)}${paragraph("The end.")}`);
  const desk = await openWidget({ documentBuffer: docx.buffer });
  await desk.seesText("A line.");
  // Shows that the test prints early enough; with the whole text there it would prove nothing.
  expect(desk.handle.getDocument()?.isBeginning).toBe(true);
  await userEvent.keyboard("{Control>}p{/Control}");
  await expect.poll(() => sheet.contentDocument?.body.textContent).toContain("The end.");
});

test("a long text whose rest can't be shown is no book with a beginning only", async () => {
  const onError = vi.fn<(error: Error) => void>();
  // Refuses the transactions that bring in the rest of the text and lets all others pass, so the
  // beginning can still be shown.
  const plugin = new Plugin({
    filterTransaction(transaction) {
      if (isArrival(transaction)) throw new Error("No room.");
      return true;
    },
  });
  const { buffer } = await makeDocx(paragraph("A line.").repeat(3000));
  const desk = await openWidget({ documentBuffer: buffer, externalPlugins: [plugin], onError });
  await expect.element(page.getByText("The text could not be shown: No room.")).toBeVisible();
  // A save would write a shortened book, so it gives null, and the error is reported once.
  expect([await desk.handle.save(), onError.mock.calls.length]).toEqual([null, 1]);
});

test("a book that is only shown stays as it is", async () => {
  const onChange = vi.fn<(document: Document) => void>();
  const desk = await openWidget({ documentBuffer: await book("Text"), onChange, readOnly: true });
  await desk.seesText("Text");
  const before = desk.handle.getDocument();
  await userEvent.dblClick(desk.element.querySelector(".layout-run-text")!);
  // Typing, deleting, bold and a link are each tried, and none may reach the text.
  await userEvent.keyboard("New{Delete}{Control>}b{/Control}{Control>}k{/Control}");
  await userEvent.dblClick(desk.element.querySelector(".layout-page-header")!, { force: true });
  // Searching changes nothing in the book, so it must still work.
  await userEvent.keyboard("New{Control>}h{/Control}");
  await page.getByRole("textbox", { name: "Find text" }).fill("Text");
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByText("1 of 1 matches")).toBeVisible();
  desk.handle.setPageSize(8000, 6000);
  await desk.pause();
  // The very same object, not just an equal one: no new document was made at all.
  expect(desk.handle.getDocument()).toBe(before);
  expect(desk.handle.getEditorRef()?.getState()?.doc.textContent).toBe("Text");
  expect([onChange.mock.calls.length, page.getByRole("toolbar").query()]).toEqual([0, null]);
});

test("the number of the page doesn't cover the line that is written", async () => {
  const docx = await makeDocx(paragraph("A line.").repeat(60));
  const desk = await openWidget({ documentBuffer: docx.buffer });
  await desk.seesText("A line.");
  // Forty lines down the view has to scroll, which brings the caret near the lower edge, where the
  // page number is.
  await userEvent.keyboard("{ArrowDown>40/}");
  const boxOf = (selector: string) => desk.element.querySelector(selector)!.getBoundingClientRect();
  // Waits until the content has moved up by more than 100 pixels, so that the boxes are not
  // compared too early.
  await expect.poll(() => boxOf(".docx-editor__scroller > *").top).toBeLessThan(-100);
  expect(boxOf("[data-testid=caret]").bottom).toBeLessThan(boxOf(".docx-page-navigator").top);
});

test("another zoom leaves the author at the same place of the book", async () => {
  const docx = await makeDocx(paragraph("A line.").repeat(300));
  const desk = await openWidget({ documentBuffer: docx.buffer });
  const pages = desk.element.getElementsByClassName("layout-page");
  await expect.poll(() => pages.length).toBeGreaterThan(4);
  const readTop = () => pages[2]?.getBoundingClientRect().top ?? 0;
  pages[2]?.scrollIntoView();
  // Measured once, before both zooms, so that small shifts can't add up unseen.
  const top = readTop();
  for (const zoom of [2, 0.5]) {
    desk.handle.setZoom(zoom);
    await desk.pause();
    expect(Math.abs(readTop() - top)).toBeLessThan(5);
  }
});

test("the page number follows the view, and leads the caret to other pages", async () => {
  const { buffer } = await makeDocx(paragraph("Bells and tides. ".repeat(3000)));
  const desk = await openWidget({ documentBuffer: buffer });
  const pages = desk.element.getElementsByClassName("layout-page");
  const seesPage = (number: number) =>
    expect.element(page.getByRole("button", { name: `Page ${number} of` })).toBeVisible();
  await seesPage(1);
  pages[6]?.scrollIntoView();
  await seesPage(7);
  // The view is on page 7, but the caret never moved; the handle reports the caret's page.
  expect(desk.handle.getCurrentPage()).toBe(1);

  // The step counts from the page in view: 7 leads to 8, not 1 to 2, and now the caret goes along.
  await page.getByRole("button", { name: "Next page" }).click();
  await seesPage(8);
  expect(desk.handle.getCurrentPage()).toBe(8);
  await page.getByRole("button", { name: "Page 8 of" }).click();
  // The digit and Enter go to the page field, and the words after them must already land in the
  // text, at the start of page 3.
  await userEvent.keyboard("3{Enter}Here: ");
  await seesPage(3);
  await expect
    .poll(() => pages[2]?.querySelector(".layout-page-content")?.textContent)
    .toMatch(/^Here: /);
});

/**
 * Throws while it is drawn, which is what an error boundary catches; an error in an event handler
 * would pass it by.
 */
const Failing = () => {
  throw new Error("No room.");
};

test("a drawing failure takes no letter with it", async () => {
  const props = { documentBuffer: await book("tides"), onChange: vi.fn(), onError: vi.fn() };
  const desk = await openWidget(props);
  await desk.seesText("tides");
  await userEvent.keyboard("Bells and ");
  desk.show({ ...props, pluginOverlays: <Failing /> });
  expect(props.onChange).toHaveBeenCalled(); // or nobody would save them
  // The failing overlay must be gone before the next try, or drawing would fail again.
  desk.show(props);
  await page.getByRole("button", { name: "Try Again" }).click();
  await desk.seesText("Bells and tides");
});

test("other pages leave the caret, the view and the keyboard where they are", async () => {
  // Each line has its own number, so a caret that ends up in another line is noticed.
  const texts = Array.from({ length: 300 }, (_, index) => paragraph(`Line ${index}.`));
  const { buffer } = await makeDocx(texts.join(""));
  const desk = await openWidget({ documentBuffer: buffer });
  const pages = desk.element.getElementsByClassName("layout-page");
  await expect.poll(() => pages.length).toBeGreaterThan(4);
  pages[3]?.scrollIntoView();
  const lineAtTop = await vi.waitUntil(() => pages[3]?.querySelector(".layout-run-text"));
  const text = lineAtTop.textContent; // the element may show another line later
  await userEvent.click(lineAtTop);
  await userEvent.keyboard("{End}");
  const caretTop = () =>
    desk.element.querySelector("[data-testid=caret]")?.getBoundingClientRect().top ?? 0;
  const before = caretTop();
  // Smaller pages move the line to a later page, yet on the screen the caret may shift by less
  // than 2 pixels.
  desk.handle.setPageSize(9000, 6000);
  await expect.poll(() => pages.length).toBeGreaterThan(20);
  expect(Math.abs(caretTop() - before)).toBeLessThan(2);
  // Typed without another click: the keyboard must still belong to the text, and the caret to the
  // same line.
  await userEvent.keyboard(" Here");
  await expect.element(page.getByText(`${text} Here`).first()).toBeVisible();
});
