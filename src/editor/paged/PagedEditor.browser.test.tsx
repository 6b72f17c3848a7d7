/*
 * Drives the whole editor in a real browser: keys, clicks and input-method events go in, and the
 * painted lines, the editor state and the callbacks are compared with what is expected. `openBook`
 * packs strings into a DOCX, parses it, mounts the editor on it and hands back the container, the
 * handle and a way to render with new props. Painting and layout come later than the input, so
 * what depends on them is polled. The mounted roots collect in one shared list, which is emptied
 * after each test.
 */
import { createRoot } from "react-dom/client";
import { afterEach, expect, test } from "vitest";
import { cdp, page, userEvent } from "vitest/browser";
import type { Document } from "../../model/document";
import { makeDocx } from "../../model/read/docxFixture";
import { parseDocx } from "../../model/read/parseDocx";
import { ExtensionManager } from "../schema/extensionManager";
import { createStarterKit } from "../schema/starterKit";
import { PagedEditor } from "./PagedEditor";
import type { PagedEditorHandle } from "./pipeline/PagedEditorHandle";
import type { PagedEditorProps } from "./pipeline/PagedEditorProps";

const opened: { unmount: () => void }[] = [];
afterEach(() => {
  // `splice(0)` empties the list while handing it over, so that no later test unmounts these roots
  // again.
  for (const editor of opened.splice(0)) editor.unmount();
  document.body.replaceChildren();
});

/** Opens a book of these paragraphs; it is ready when its first page is painted and has the keyboard. */
async function openBook(paragraphs: readonly string[], props: Partial<PagedEditorProps> = {}) {
  // The strings go into the XML unescaped. Tests rely on this: a string may close its run or
  // paragraph and open another, as long as it leaves one open for the closing tags here.
  const body = paragraphs.map((text) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`).join("");
  const book = await parseDocx(await makeDocx(body), { preloadFonts: false });
  const extensionManager = new ExtensionManager(createStarterKit());
  extensionManager.buildSchema();
  extensionManager.initializeRuntime();
  const element = document.createElement("div");
  element.style.height = "600px";
  document.body.append(element);
  const root = createRoot(element);
  opened.push(root);
  const editor = { current: null as PagedEditorHandle | null };
  // Later props win: `newProps` over those the book was opened with, and both over the parsed
  // book. Each call starts from the opening props again, so what an earlier call changed is
  // forgotten unless it is passed once more.
  const render = (newProps: Partial<PagedEditorProps>) =>
    root.render(
      <PagedEditor
        ref={editor}
        document={book}
        extensionManager={extensionManager}
        {...props}
        {...newProps}
      />,
    );
  render({});
  await expect.poll(() => element.querySelector(".layout-line")).not.toBeNull();
  // A book that is only read passes without having the focus.
  await expect.poll(() => props.readOnly || element.contains(document.activeElement)).toBe(true);
  if (!editor.current) throw new Error("The editor has no handle.");
  return { book, element, render, editor: editor.current, close: () => root.unmount() };
}

/**
 * Closes the open run and adds a bold and then an italic one, the last left open so that the piece
 * can be repeated. Neighbours differ in their marks and so stay separate text nodes: 9000 repeats
 * make 18000 runs besides the first.
 */
const NEXT_PIECE = ["<w:b/>", "<w:i/>"]
  .map((look) => `</w:t></w:r><w:r><w:rPr>${look}</w:rPr><w:t xml:space="preserve"> more`)
  .join("");

const shownText = (element: Element) =>
  Array.from(element.querySelectorAll(".layout-paragraph"), (paragraph) => paragraph.textContent);

test("what is written appears on the page, and is reported after the pause", async () => {
  const reported: Document[] = [];
  const { element, editor, close } = await openBook(["In the beginning"], {
    onDocumentChange: (edited) => reported.push(edited),
  });
  // Text starts at position 1, so 3 is behind "In". The space that follows there moves to the new
  // paragraph, behind the "c".
  editor.setSelection(3);
  await userEvent.keyboard(" a b{Enter}c");
  await expect.poll(() => shownText(element)).toEqual(["In a b", "c the beginning"]);
  await expect.poll(() => reported.at(-1)?.package.document.content.length).toBe(2);

  // One more edit right before closing leaves a report waiting for its pause. The count is taken
  // after the edit, so any report that still came after the unmount would make it grow.
  const state = editor.getState();
  if (state) editor.dispatch(state.tr.insertText("d"));
  const reportCount = reported.length;
  close();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(reported).toHaveLength(reportCount);
});

test.each([
  ["many paragraphs", Array.from({ length: 3000 }, (_, index) => `No ${index}`), "block-2999"],
  ["a paragraph of many pieces", [`No 0${NEXT_PIECE.repeat(9000)}`], "block-0"],
])(
  "the first pages of %s can be written on before the others are there",
  async (_what, paragraphs, lastBlock) => {
    const pageCounts = new Set<number>();
    let linesBefore = 0;
    const { element, editor } = await openBook(paragraphs, {
      onLayoutChange(pageCount) {
        // Keeps the first count that is not zero, which shows that lines were on the page by the
        // time a layout was reported.
        linesBefore ||= document.querySelectorAll(".layout-line").length;
        pageCounts.add(pageCount);
      },
    });
    const state = editor.getState();
    // Position 1 is the start of the first paragraph's text. Everything behind it moves by the 7
    // characters of "Early: ", including what has yet to be laid out.
    if (state) editor.dispatch(state.tr.insertText("Early: ", 1));
    await expect.poll(() => shownText(element)[0]).toMatch(/^Early: No 0/);
    // The layout is complete once its last fragment belongs to the last block and ends where the
    // document does, with the early text counted in.
    await expect
      .poll(() => editor.getLayout()?.pages.at(-1)?.fragments.at(-1))
      .toMatchObject({
        blockId: lastBlock,
        pmEnd: editor.getState()?.doc.content.size,
      });
    expect(linesBefore).toBeGreaterThan(0);
    // A set of one: no page count of an unfinished layout may have been reported in between.
    expect([...pageCounts]).toEqual([editor.getLayout()?.pages.length]);
  },
);

test.each([
  ["many paragraphs", "</w:t></w:r></w:p><w:p><w:r><w:t>"],
  ["a single paragraph", "</w:t><w:br/><w:t>"],
])("the caret finds its way through a long text in %s", async (_what, lineEnd) => {
  const lines = Array.from({ length: 1500 }, (_, index) => `This is line ${index}`);
  const { editor } = await openBook([lines.join(lineEnd)]);
  editor.getState()?.doc.descendants((node, pos) => {
    if (node.text === lines[700]) editor.setSelection(pos);
  });
  await userEvent.keyboard("{ArrowLeft}x{Control>}{End}{/Control}y{Control>}{Home}{/Control}z");
  const { doc } = editor.getState() ?? {};
  // Paragraph edges and line breaks both become "\n", so the two cases give the same list.
  // Comparing by index would also show a line that was added or lost, since all behind it would
  // shift.
  const written = doc?.textBetween(0, doc.content.size, "\n", "\n").split("\n");
  expect(written?.filter((line, index) => line !== lines[index])).toEqual([
    "zThis is line 0",
    "This is line 699x",
    "This is line 1499y",
  ]);
});

test("the view follows the caret to a short last page, and sideways", async () => {
  const { element } = await openBook(["In the beginning ".repeat(4)], { zoom: 3 });
  await userEvent.keyboard("{Control>}{End}{/Control}");
  const caret = () => element.querySelector(".selection-overlay__caret")?.getBoundingClientRect();
  const view = element.getBoundingClientRect();
  // Without a caret the value is undefined and the comparison fails, so this also waits until one
  // is painted.
  await expect.poll(() => caret()?.left).toBeLessThan(view.right);
  expect(caret()?.top).toBeGreaterThan(view.top);
});

test("whoever formats all of the text stays where he is", async () => {
  const { element, editor } = await openBook(
    Array.from({ length: 200 }, (_, index) => `No ${index}`),
  );
  // Control stays down for both keys: the first selects everything, the second makes it bold.
  await userEvent.keyboard("{Control>}ab{/Control}");
  await expect.poll(() => element.querySelector(".layout-run")).toHaveStyle("font-weight: 700");
  await expect.poll(() => editor.getLayout()).not.toBeNull();
  expect(element.querySelector(".paged-editor")?.scrollTop).toBe(0);
  // The arrow collapses the selection to its end. That the view scrolls now proves the text is
  // higher than the view, so the 0 above was not for want of room.
  await userEvent.keyboard("{ArrowRight}!");
  await expect.poll(() => element.querySelector(".paged-editor")?.scrollTop).toBeGreaterThan(0);
});

test("the caret stays behind an accent that comes while letters are typed", async () => {
  const { editor } = await openBook(["a"]);
  editor.setSelection(2);
  await userEvent.keyboard("bc");
  await cdp().send("Input.imeSetComposition", { text: "´", selectionStart: 1, selectionEnd: 1 });
  await expect.poll(() => editor.getState()?.doc.textContent).toBe("abc´");
  // Four characters from position 1 on put the caret at 1 + 4 = 5; at 4 it would stand before the
  // accent.
  expect(editor.getState()?.selection.head).toBe(5);
});

test("an input method writes over the beginning of a paragraph", async () => {
  const { editor } = await openBook(["one</w:t></w:r><w:r><w:rPr><w:i/></w:rPr><w:t>two"]);
  // Positions 1 to 5 cover "one" and the "t" of the italic run, so "wo" remains. The second
  // composition has to replace the first: "かなwo", not "かかなwo".
  editor.setSelection(1, 5);
  for (const text of ["か", "かな"]) {
    await cdp().send("Input.imeSetComposition", { text, selectionStart: 2, selectionEnd: 2 });
    await expect.poll(() => editor.getState()?.doc.textContent).toBe(`${text}wo`);
  }
});

test("the text takes the keys of the pages, but not those of the sidebar", async () => {
  const { element, editor } = await openBook(["a"], {
    sidebarOverlay: <input aria-label="Reply" />,
  });
  // The focus goes to the scrolling root itself, which has to pass it on to the text for the keys
  // to arrive there.
  element.querySelector<HTMLElement>(".paged-editor")?.focus();
  await userEvent.keyboard(" b");
  await userEvent.type(page.getByLabelText("Reply"), "x y");
  expect(page.getByLabelText("Reply").element()).toHaveProperty("value", "x y");
  expect(editor.getState()?.doc.textContent).toBe(" ba");
});

test.each([
  ["beside selected text", 3, false, ["Paste", "Select All"]],
  ["on selected text", 17, false, ["Cut", "Copy", "Paste", "Delete", "Select All"]],
  ["on selected text that is only read", 17, true, ["Copy", "Select All"]],
])("the context menu %s", async (_where, head, readOnly, enabled) => {
  const { element, editor } = await openBook(["In the beginning"], { readOnly });
  // The 16 characters fill positions 1 to 17: a head of 17 selects them all, one of 3 just "In".
  editor.setSelection(1, head);
  await userEvent.click(element.querySelector(".layout-line") ?? element, { button: "right" });
  const items = page.getByRole("menuitem").elements();
  const isEnabled = (item: Element) => !item.matches("[aria-disabled=true]");
  // Disabled items stay in the menu and are told apart by their attribute. Only an item's first
  // child node is compared, so nothing behind the label matters.
  expect(items.filter(isEnabled).map((item) => item.firstChild?.textContent)).toEqual(enabled);
});

test.each([
  ["Open Link", "link"],
  ["Edit Header", "header"],
  ["Edit Footer", "footer"],
])("the keyboard offers in the context menu what the mouse clicks on: %s", async (label, part) => {
  // Hides the list of roots of the same name for this test; `openBook` still adds to the outer
  // one.
  const opened: string[] = [];
  const { element, editor } = await openBook(["In the beginning"], {
    onHeaderFooterDoubleClick: (area) => opened.push(area),
  });
  const { tr, schema } = editor.getState()!;
  const link = schema.marks.hyperlink!.create({ href: "https://tides.example" });
  // Marks "In the", positions 1 to 7, so that the caret at the start of the text touches the link.
  editor.dispatch(tr.addMark(1, 7, link));
  await expect.poll(() => element.querySelector(".layout-page a")).not.toBeNull();
  // Keeps the browser from following the link. Any other click that reaches the container is noted
  // too, and would spoil the comparison at the end.
  element.addEventListener("click", (event) => {
    event.preventDefault();
    opened.push((event.target as Element).closest("a") ? "link" : "something else");
  });
  await userEvent.keyboard("{Shift>}{F10}{/Shift}");
  const item = page.getByRole("menuitem", { name: label });
  await expect.element(item).toBeInTheDocument();
  (item.element() as HTMLElement).click();
  expect(opened).toEqual([part]);
});

test("only another document takes the place of the text", async () => {
  const { book, render, editor } = await openBook(["a"]);
  editor.setSelection(2);
  await userEvent.keyboard("b");
  // A new object around the same package is not another document: what was typed stays.
  render({ document: { ...book } });
  await expect.poll(() => editor.getDocument()).not.toBeNull();
  expect(editor.getState()?.doc.textContent).toBe("ab");

  // A new package counts as another document even with the same content, so the "b" goes, and the
  // history with it.
  render({ document: { ...book, package: { ...book.package, properties: { title: "Other" } } } });
  await expect.poll(() => editor.getState()?.doc.textContent).toBe("a");
  expect(editor.undo()).toBe(false);
});
