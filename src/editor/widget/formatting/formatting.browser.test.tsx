/*
 * Drives the whole editor in a real browser, with the clicks and keys an author would use, and
 * checks the resulting document. `openText` builds a small file, opens it and returns readers that
 * turn the current state into short strings and lists, so that expectations stay readable.
 * Positions are ProseMirror's: in a first paragraph the text starts at 1. Sizes in marks are
 * half-points, while the toolbar shows points, so 14 there is 28 here.
 */
import "../../../ui/theme.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { BorderSpec } from "../../../model/formatting";
import { makeDocx } from "../../../model/read/docxFixture";
import { openWidget, paragraph } from "../widgetFixture";

/** A document on the screen, and what its text looks like: "road[bold]" for a bold word. */
async function openText(body: string, parts?: Record<string, string>) {
  const desk = await openWidget({ documentBuffer: (await makeDocx(body, parts)).buffer });
  await desk.seesText("road");
  const editor = desk.handle.getEditorRef();
  // The state is replaced by every transaction, so it is fetched anew at each reading and never
  // kept.
  const getState = () => editor!.getState()!;
  return {
    element: desk.element,
    // With one argument it sets a caret.
    select: (from: number, to = from) => editor?.setSelection(from, to),
    hasFocus: () => editor?.isFocused(),
    selected: () => [getState().selection.from, getState().selection.to],
    block: () => getState().doc.child(0).attrs,
    text: () => {
      const parts: string[] = [];
      getState().doc.descendants((node) => {
        // A mark is shown by its size if it has one, else by its address, else by its name. In the
        // template string the list is joined with commas, as in "[bold,22]".
        const marks = node.marks.map(({ type, attrs }) => attrs.size ?? attrs.href ?? type.name);
        if (node.isText) parts.push(node.text + (marks.length > 0 ? `[${marks}]` : ""));
      });
      // Each "|" is a border between two text nodes, that is, a place where the marks change or
      // another paragraph begins.
      return parts.join("|");
    },
    cells: () => {
      const cells: object[] = [];
      getState().doc.descendants(({ type, attrs: { borders, backgroundColor } }) => {
        // A side without a border, or without a size, is not described, so it compares as
        // undefined when it is absent.
        const describe = (side?: BorderSpec) => side?.size && `${side.size} ${side.color?.rgb}`;
        if (type.name !== "tableCell") return;
        const { top, bottom } = borders ?? {};
        cells.push({ top: describe(top), bottom: describe(bottom), fill: backgroundColor });
      });
      return cells;
    },
    tableWidth: () =>
      getState().doc.children.find(({ type }) => type.name === "table")?.attrs.width,
    // The number of cells in each row: [3, 3] stands for two rows of three.
    table: () => {
      const rows: number[] = [];
      getState().doc.descendants((node) => {
        if (node.type.name === "tableRow") rows.push(node.childCount);
      });
      return rows;
    },
  };
}

const toolbar = () => page.getByTestId("toolbar");
const sizeField = () => toolbar().getByRole("button", { name: "Font size", exact: true });

test("the toolbar formats the selected words, which stay selected", async () => {
  const desk = await openText(paragraph("long road home"));
  // "long " takes the positions 1 to 6, so "road" lies between 6 and 10.
  desk.select(6, 10);
  await page.getByTestId("toolbar-bold").click();
  // A press on a disabled button must not take the focus or the selection from the text. Without
  // `force` the click would wait for the button to become enabled.
  await toolbar().getByRole("button", { name: "Decrease Indent" }).click({ force: true }); // it is disabled
  await toolbar().getByRole("button", { name: "Increase font size" }).click();
  expect([desk.text(), desk.selected(), desk.hasFocus()]).toEqual([
    "long |road[bold,22]| home",
    [6, 10],
    true,
  ]);

  // What was typed as a size is for this word, although the press that ends it selects another one.
  await sizeField().click();
  // No Enter follows: the double click in the text has to end the entry. By then another word is
  // selected, yet the 20 points, 40 half-points, belong to "road".
  await userEvent.keyboard("20");
  const line = document.querySelector(".layout-line");
  await page.elementLocator(line!).dblClick({ position: { x: 10, y: 10 } });
  await expect.poll(desk.text).toBe("long |road[bold,40]| home");
  expect(desk.selected()).not.toEqual([6, 10]);

  // A size that was only looked at is none.
  desk.select(1, 15);
  // The selection now covers all 14 characters, in more than one size. Enter without typing must
  // not force a single size on them.
  await sizeField().click();
  await userEvent.keyboard("{Enter}");
  expect(desk.text()).toBe("long |road[bold,40]| home");
});

test("the keys that the toolbar promises work in the text, and lead there and back", async () => {
  const desk = await openText(paragraph("road"));
  desk.select(1, 5);
  // Ctrl with E, B and I: centred, bold and italic. The first one changes the paragraph, so it is
  // read from the block's attributes.
  await userEvent.keyboard("{Control>}ebi{/Control}");
  await userEvent.keyboard("{Control>}{Shift>}={/Shift}{/Control}");
  expect([desk.block().alignment, desk.text()]).toEqual([
    "center",
    "road[bold,italic,superscript]",
  ]);

  // Alt+F10 moves the focus to the toolbar, and the arrows lead through its menu to the grid of
  // table sizes.
  await userEvent.keyboard("{Alt>}{F10}{/Alt}{ArrowRight}{Enter}{ArrowDown}{ArrowRight}");
  // Two steps right and one down from the first cell choose three columns and two rows.
  await userEvent.keyboard("{ArrowRight}{ArrowRight}{ArrowDown}{Enter}");
  await expect.poll(desk.table).toEqual([3, 3]);
  await expect.poll(desk.hasFocus).toBe(true);
  // Going to the toolbar and leaving it with Escape must give the focus back to the text, with
  // nothing chosen.
  await userEvent.keyboard("{Alt>}{F10}{/Alt}");
  expect(desk.hasFocus()).toBe(false);
  await userEvent.keyboard("{Escape}");
  await expect.poll(desk.hasFocus).toBe(true);
});

test("at a caret the toolbar shows how the next letter will look", async () => {
  const desk = await openText(paragraph("long road home"));
  desk.select(1, 15);
  await page.getByTestId("toolbar-italic").click();
  // Between "lo" and "ng". Formatting at a caret changes no text yet; it is kept for the next
  // letter that is typed.
  desk.select(3);
  await userEvent.keyboard("{Control>}b{/Control}");
  const larger = toolbar().getByRole("button", { name: "Increase font size" });
  // The clicks must add up although no text carries the new size yet. One step from the default
  // leads to 11 points, as in the first test, and three lead to 14.
  for (let step = 0; step < 3; step++) await larger.click();
  const isOn = (name: string) =>
    page.getByTestId(`toolbar-${name}`).element().getAttribute("aria-pressed");
  await expect
    .poll(() => ["bold", "italic", "underline"].map(isOn))
    .toEqual(["true", "true", "false"]);
  await expect.element(sizeField()).toHaveTextContent("14");
  await userEvent.keyboard("x");
  // The typed letter takes the italic around it as well as the waiting bold and size, and the text
  // on both sides stays as it was.
  await expect.poll(desk.text).toBe("lo[italic]|x[bold,italic,28]|ng road home[italic]");
});

test("the button of a list from the file shows it at a new item too, and ends it", async () => {
  // A numbering format from the file, "1)" rather than the "1." an author often sees, so the
  // button has to recognize lists beyond one fixed format.
  const level = '<w:lvl w:ilvl="0"><w:numFmt w:val="decimal"/><w:lvlText w:val="%1)"/></w:lvl>';
  const desk = await openText(
    '<w:p><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr><w:r><w:t>road</w:t></w:r></w:p>',
    {
      "word/numbering.xml": `<w:numbering><w:abstractNum w:abstractNumId="0">${level}</w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:numbering>`,
    },
  );
  desk.select(3);
  // Splits the item after "ro"; the caret is then in the new one.
  await userEvent.keyboard("{Enter}");
  const button = toolbar().getByRole("button", { name: "Numbered List" });
  await expect.element(button).toHaveAttribute("aria-pressed", "true");
  await button.click();
  await expect.element(button).toHaveAttribute("aria-pressed", "false");
});

test("text of several sizes shows none, and each of them grows by a step", async () => {
  const sized = (size: number, text: string) =>
    `<w:r><w:rPr><w:sz w:val="${size}"/></w:rPr><w:t>${text}</w:t></w:r>`;
  const desk = await openText(`<w:p>${sized(20, "long")}${sized(48, "road")}</w:p>`);
  // Eight characters in two runs, from 1 to 9.
  desk.select(1, 9);
  // With 10 and 24 points selected together, no single number would be true, so the field is
  // empty.
  await expect.element(sizeField()).toHaveTextContent(/^$/);
  await toolbar().getByRole("button", { name: "Increase font size" }).click();
  // Each run steps up from its own size: 20 to 22, and 48 to 56. They are not brought to one size.
  expect(desk.text()).toBe("long[22]|road[56]");
  await sizeField().click();
  await userEvent.keyboard("10.5{Enter}");
  // 10.5 points are 21 half-points. With equal marks the two runs become one text node, so the "|"
  // is gone.
  expect(desk.text()).toBe("longroad[21]");
  await expect.element(sizeField()).toHaveTextContent("10.5");
});

test("the keys pressed in a dialog do nothing to the text behind it", async () => {
  const desk = await openText(`${paragraph("road")}<w:sectPr/>`);
  // The words are typed at the start of the text, then Ctrl+K opens the link dialog and three Tabs
  // lead to its last button.
  await userEvent.keyboard("long {Control>}k{/Control}{Tab}{Tab}{Tab}");
  await expect.element(page.getByRole("button", { name: "Cancel" })).toHaveFocus();
  // In the text these keys would undo the typing, centre the paragraph and open the search. None
  // of it may happen, and no second dialog may appear.
  await userEvent.keyboard("{Control>}zef{/Control}");
  expect([desk.text(), desk.block().alignment]).toEqual(["long road", null]);
  expect(page.getByRole("dialog").elements()).toHaveLength(1);

  await userEvent.keyboard("{Escape}");
  await userEvent.dblClick(document.querySelector(".layout-page-header")!, { force: true });
  const openHeaders = () => document.getElementsByClassName("hf-editor-pm").length;
  await expect.poll(openHeaders).toBe(1);
  // Escape closes the dialog alone. The header's editor, which was opened by the double click, has
  // to stay.
  await userEvent.keyboard("{Control>}k{/Control}{Escape}");
  expect([openHeaders(), page.getByRole("dialog").query()]).toEqual([1, null]);
});

test("at a caret a new address is for the whole link", async () => {
  const desk = await openText(paragraph("long road home"));
  desk.select(1, 10);
  await userEvent.keyboard("{Control>}k{/Control}example.com{Enter}");
  // Bold on "road" splits the link into two text nodes with one address. The caret then stands in
  // the first, and the new address has to reach both.
  desk.select(6, 10);
  await page.getByTestId("toolbar-bold").click();
  desk.select(3);
  await page.getByTestId("toolbar-link").click();
  // Ctrl+A selects the old address in the field, so that typing replaces it.
  await userEvent.keyboard("{Control>}a{/Control}quillet.example{Enter}");
  await expect
    .poll(desk.text)
    .toBe("long [https://quillet.example]|road[bold,https://quillet.example]| home");
  await expect.poll(desk.hasFocus).toBe(true);
});

// The second value is the end of a selection that starts at 6: with 6 it is a caret, with 11 it
// covers "road " and its blank. The last value is the text that must carry the link. In the last
// row the blank after the replaced word survives.
test.each([
  ["a caret", 6, "{Enter}", "https://example.com"],
  ["a caret with a text", 6, "{Tab}the {Enter}", "the"],
  ["selected words", 11, "{Enter}", "road "],
  ["words that change", 11, "{Tab}way{Enter}", "way "],
])("a new link at %s", async (_where, to, keys, linked) => {
  const words = `<w:r><w:rPr><w:sz w:val="28"/></w:rPr><w:t>long road home</w:t></w:r>`;
  const desk = await openText(`<w:p>${words}</w:p>`);
  desk.select(6, to);
  await userEvent.keyboard(`{Control>}k{/Control}example.com${keys}`);
  // The new text must keep the size of its surroundings, 28, beside the link.
  await expect.poll(desk.text).toContain(`long [28]|${linked}[28,https://example.com]|`);
});

test("a table is no wider than the text on its page", async () => {
  // 6000 twips of page less two margins of 600 leave the 4800 that are expected below.
  const section = `<w:sectPr><w:pgSz w:w="6000" w:h="6000"/><w:pgMar w:left="600" w:right="600"/></w:sectPr>`;
  const desk = await openText(
    `<w:p><w:pPr>${section}</w:pPr><w:r><w:t>road</w:t></w:r></w:p>${paragraph("home")}`,
  );
  // The caret is in the first section, whose page is narrow; the paragraph after it belongs to
  // another section.
  desk.select(2);
  await toolbar().getByRole("button", { name: "Insert" }).click();
  await page.getByRole("menuitem", { name: "Table", exact: true }).hover();
  await page.getByRole("gridcell").first().click();
  await expect.poll(desk.tableWidth).toBe(4800);
});

test("cells get the borders that were chosen last, and their fill", async () => {
  const cell = `<w:tc><w:tcPr/>${paragraph("road")}</w:tc>`;
  const desk = await openText(`<w:tbl><w:tr>${cell}${cell}</w:tr></w:tbl>${paragraph("home")}`);
  // Inside the first cell: table, row, cell and paragraph each take one position before the text,
  // which starts at 4.
  desk.select(5);
  await page.getByTestId("toolbar-table-border-width").click();
  await page.getByRole("button", { name: "3 pt" }).click();
  await toolbar().getByRole("button", { name: "Border Color" }).click();
  // The "x" is no hexadecimal digit and is dropped, which leaves 12AB34.
  await page.getByRole("textbox", { name: "Custom color" }).fill("#12ab3x4");
  await userEvent.keyboard("{Enter}");
  await expect.poll(desk.hasFocus).toBe(true);

  // Inside the second cell, whose text starts at 12. Width and colour are not chosen again here;
  // they must be remembered from the first cell.
  desk.select(13);
  await page.getByTestId("toolbar-table-borders").click();
  await page.getByTestId("toolbar-table-borders-borderTop").click();
  await toolbar().getByRole("button", { name: "Cell Fill Color" }).click();
  await page.getByRole("button", { name: "Yellow" }).click();
  // Border sizes are eighths of a point, so 3 pt is 24. The second cell got a top border alone, so
  // its bottom is undefined.
  expect(desk.cells()).toEqual([
    { top: "24 12AB34", bottom: "24 12AB34", fill: null },
    { top: "24 12AB34", bottom: undefined, fill: "FFFF00" },
  ]);
});

test("columns fit what stands in them", async () => {
  const cells = ["home", "the long road", "a"].map((text) => `<w:tc>${paragraph(text)}</w:tc>`);
  const desk = await openText(`<w:tbl><w:tr>${cells.join("")}</w:tr></w:tbl>`);
  desk.select(5);
  await toolbar().getByRole("button", { name: "More table options" }).click();
  const item = page.getByRole("menuitem", { name: "Auto-fit to contents" });
  (item.element() as HTMLElement).click(); // it may lie below the window
  const painted = () => [...desk.element.querySelectorAll(".layout-table-cell")];
  // Sorted by painted width, the cells must come out in the order of their text lengths, whatever
  // their order in the row.
  const byWidth = () => painted().toSorted((a, b) => a.clientWidth - b.clientWidth);
  await expect
    .poll(() => byWidth().map((cell) => cell.textContent))
    .toEqual(["a", "home", "the long road"]);
  // Three cells with three lines in all: no text was wrapped.
  expect(desk.element.querySelectorAll(".layout-table-cell .layout-line")).toHaveLength(3);
});
