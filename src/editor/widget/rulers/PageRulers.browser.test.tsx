/*
 * Drags the handles of the rulers in a real browser and reads the result from the saved DOCX or
 * from the editing state. The documents are built from small pieces of WordprocessingML, whose
 * lengths are twips; at zoom 1 a pixel is 15 of them. Undo is pressed on the keyboard, which also
 * shows that the text has kept the focus.
 */
import "../../../ui/theme.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { makeDocx } from "../../../model/read/docxFixture";
import { openWidget, paragraph } from "../widgetFixture";

const section = (left: number) =>
  `<w:sectPr><w:pgSz w:w="9000" w:h="6000"/><w:pgMar w:top="720" w:right="720" w:bottom="720" w:left="${left}"/></w:sectPr>`;
const endOfSection = (text: string, left: number) =>
  `<w:p><w:pPr>${section(left)}</w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`;

/** Moves the mouse by so many pixels, in steps that are drawn one by one, and rests on the way. */
async function drag(from: Element, distance: number) {
  const { x, y, width, height } = from.getBoundingClientRect();
  const at = { clientX: x + width / 2, clientY: y + height / 2, bubbles: true, cancelable: true };
  from.dispatchEvent(new MouseEvent("mousedown", at));
  for (const part of [0.25, 0.5, 1]) {
    const clientX = at.clientX + distance * part;
    // The moves go to the window and not to the handle, which the mouse leaves on its way.
    window.dispatchEvent(new MouseEvent("mousemove", { ...at, clientX }));
    await new Promise((resolve) => setTimeout(resolve, 600));
  }
  // The release bears the coordinates of the press, so the expected values come from the last
  // move.
  window.dispatchEvent(new MouseEvent("mouseup", at));
}

async function openBook(text: string, body: string, initialZoom = 1) {
  const { buffer } = await makeDocx(body);
  const desk = await openWidget({ documentBuffer: buffer, showRuler: true, initialZoom });
  await desk.seesText(text);
  return desk;
}

// The margin ends where the mouse does. One of 1440 twips is 96 pixels wide, so its middle is at
// 48, and 24 more give 72 pixels or 1080 twips. For 1920 twips it is 64 + 24 = 88 pixels, or 1320.
test.each([
  ["the only section", [1440], 0, [1080]],
  ["the first section", [1440, 1920, 1440], 0, [1080, 1920, 1080]],
  ["the second section", [1440, 1920, 1440], 1, [1440, 1320, 1440]],
])(
  "a margin dragged in %s moves in all that had the same one, and undo takes it back",
  async (_which, margins, index, dragged) => {
    // The last section has its properties at the end of the body, the others in their last
    // paragraph.
    const sections = margins.slice(0, -1).map((left) => endOfSection("Text", left));
    const desk = await openBook(
      "Text",
      sections.join("") + paragraph("Text") + section(margins.at(-1)!),
    );
    const readMargins = async () => {
      const text = (await desk.save())?.get("word/document.xml") ?? "";
      return [...text.matchAll(/w:left="(\d+)"/g)].map(([, twips]) => Number(twips));
    };
    // A paragraph with "Text" takes 6 positions, so 1 and 7 are the beginnings of the first and
    // the second.
    desk.handle.getEditorRef()?.setSelection(1 + 6 * index);
    const zone = desk.element.querySelector(".docx-ruler__margin")!;
    await expect.poll(() => 15 * Math.round(zone.clientWidth)).toBe(margins[index]);
    await drag(zone, 24); // takes hold of its middle
    expect(await readMargins()).toEqual(dragged);
    await desk.pause();
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(await readMargins()).toEqual(margins);
  },
);

test("a press on the ruler leaves the keyboard in the text, and one undo takes back the whole drag of an indent", async () => {
  const desk = await openBook("Text", paragraph("Text") + section(1440));
  await userEvent.click(desk.element.querySelector(".docx-top-ruler")!);
  await userEvent.keyboard("My ");
  // 48 pixels are the 720 twips expected below.
  await drag(page.getByRole("img", { name: "Left indent" }).element(), 48);
  const readIndent = () => desk.handle.getEditorRef()?.getState()?.doc.firstChild?.attrs.indentLeft;
  expect(readIndent()).toBe(720);
  await userEvent.keyboard("{Control>}z{/Control}");
  expect([readIndent(), desk.handle.getEditorRef()?.getState()?.doc.textContent]).toEqual([
    null,
    "My Text",
  ]);
});

test("the ruler stays above pages that are wider than the window", async () => {
  // The page of 9000 twips is 600 pixels wide, and 1500 at this zoom.
  const { element } = await openBook("Text", paragraph("Text") + section(1440), 2.5);
  const leftOf = (selector: string) =>
    element.querySelector(selector)?.getBoundingClientRect().left;
  expect(leftOf(".docx-ruler")).toBeCloseTo(leftOf(".layout-page")!, 0);
  element.querySelector(".docx-editor__scroller")!.scrollLeft = 150;
  await expect.poll(() => leftOf(".docx-ruler")).toBeCloseTo(leftOf(".layout-page")!, 0);
});
