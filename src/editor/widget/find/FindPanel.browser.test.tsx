/*
 * Drives the find panel by keyboard and mouse in a real browser and reads the outcome from the
 * editor's state, the count in the panel and the scroll position. Each test opens its own small
 * document and waits for the text to have focus before it types. Together they cover the order of
 * matches, replacing and undo, matches that are out of date, and where the author is left on
 * closing.
 */
import "../../../ui/theme.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { makeDocx } from "../../../model/read/docxFixture";
import { openWidget, paragraph } from "../widgetFixture";

const findField = page.getByRole("textbox", { name: "Find text" });
const shownMatches = page.getByText(/^(\d+ of \d+ matches|No results found)$/);
/**
 * Page sizes are in twentieths of a point, so this page measures 450 by 300 points.
 */
const SECTION = '<w:sectPr><w:pgSz w:w="9000" w:h="6000"/></w:sectPr>';
const hasTextFocus = () => document.activeElement?.matches(".ProseMirror");

/** A text in a list is that of a table's cell. */
async function openBook(...texts: (string | [string])[]) {
  // A cell holds a single text, as the type demands: the array is turned into a string, which
  // would put a comma between two paragraphs.
  const blocks = texts.map((text) =>
    typeof text === "string"
      ? paragraph(text)
      : `<w:tbl><w:tr><w:tc>${text.map(paragraph)}</w:tc></w:tr></w:tbl>`,
  );
  const { buffer } = await makeDocx(blocks.join("") + SECTION);
  const desk = await openWidget({ documentBuffer: buffer });
  await desk.seesText(String(texts[0]));
  // Keys go to whatever has the focus, so typing any earlier could miss the text.
  await expect.poll(hasTextFocus).toBe(true);
  return { ...desk, readText: () => desk.handle.getEditorRef()?.getState()?.doc.textContent };
}

test("finds from the caret on, replaces what is marked, and one undo takes all back", async () => {
  // {End} puts the caret behind the first "bell", so the search starts with the second match, the
  // one in the table.
  const desk = await openBook("a bell", ["the Bell"], "bell and bell");
  await userEvent.keyboard("{End}{Control>}h{/Control}");
  await expect.element(findField).toHaveFocus();
  await userEvent.keyboard("bell{Enter}");
  await expect.element(shownMatches).toHaveTextContent("2 of 4 matches");
  // Only the current match is highlighted, and its capital shows that case is ignored.
  expect([...(CSS.highlights.get("docx-find-match") ?? [])].map(String)).toEqual(["Bell"]);
  await userEvent.keyboard("{Enter}");
  await expect.element(shownMatches).toHaveTextContent("3 of 4 matches");

  await page.getByRole("textbox", { name: "Replace text" }).fill("bellbell");
  await userEvent.keyboard("{Enter}");
  expect(desk.readText()).toBe("a bellthe Bellbellbell and bell");
  // Goes on behind the new words, although they hold the old one.
  await expect.element(shownMatches).toHaveTextContent("5 of 5 matches");
  // Each of the five matches becomes "bellbell" once; the new words are not searched again, or
  // this would have no end.
  await page.getByRole("button", { name: "Replace All" }).click();
  expect(desk.readText()).toBe("a bellbellthe bellbellbellbellbellbell and bellbell");
  await expect.element(shownMatches).not.toBeInTheDocument();

  await userEvent.keyboard("{Escape}");
  await expect.poll(hasTextFocus).toBe(true);
  // The first undo takes back all five replacements, the second the single one before them.
  await userEvent.keyboard("{Control>}z{/Control}");
  expect(desk.readText()).toBe("a bellthe Bellbellbell and bell");
  await userEvent.keyboard("{Control>}z{/Control}");
  expect(desk.readText()).toBe("a bellthe Bellbell and bell");
});

test("never replaces a match of other words, or one that has moved", async () => {
  const desk = await openBook("one two one");
  await userEvent.keyboard("{Control>}h{/Control}");
  await findField.fill("one");
  await userEvent.keyboard("{Enter}");
  await findField.fill("two");
  const replace = page.getByRole("button", { name: "Replace", exact: true });
  // The match on show is still that of "one", so it can't be replaced until "two" has been looked
  // for.
  await expect.element(replace).toBeDisabled();
  await userEvent.keyboard("{Enter}");
  await expect.element(shownMatches).toHaveTextContent("1 of 1 matches");

  const { dispatch, getState } = desk.handle.getEditorRef()!;
  // Moves "two" nine letters on without the panel taking part, so its match is out of date.
  dispatch(getState()!.tr.insertText("At first ", 1));
  await replace.click();
  expect(desk.readText()).toBe("At first one two one"); // shows the match where it is now
  // The replacement field was left empty, so "two" vanishes and both spaces around it remain.
  await replace.click();
  expect(desk.readText()).toBe("At first one  one");
});

test("who only opens it for what was found last comes back to his place", async () => {
  // The 200 letters without a space push "bell" past the edge of the page, and the paragraphs
  // before it make the text long enough to scroll.
  const desk = await openBook("one", ...Array(40).fill("and so on"), `${"n".repeat(200)}bell`);
  const scroller = desk.element.querySelector(".docx-editor__scroller")!;
  const place = () => [scroller.scrollTop, desk.handle.getEditorRef()?.getState()?.selection.head];
  await userEvent.keyboard("{Control>}f{/Control}bell{Enter}");
  await expect.element(shownMatches).toHaveTextContent("1 of 1 matches");
  await expect.poll(() => place()[0]).toBeGreaterThan(0);
  // The word lies beyond the edge of its page, which stays in place.
  const pages = [...desk.element.querySelectorAll(".layout-page")];
  expect(pages.filter(({ scrollLeft }) => scrollLeft > 0)).toEqual([]);
  await userEvent.keyboard("{Escape}{Control>}{Home}{/Control}");
  // Enter was a search of the author's own, so Escape has left the caret at the match; {Home}
  // brings him back to the start.
  await expect.poll(place).toEqual([0, 1]);

  await userEvent.keyboard("{Control>}f{/Control}");
  await expect.poll(() => place()[0]).toBeGreaterThan(0);
  await userEvent.keyboard("{Escape}");
  // This time he looked for nothing himself, so closing restores the old scroll position, and the
  // caret has never moved.
  await expect.poll(place).toEqual([0, 1]);
});

test("takes the very next letters, and keeps them when it is asked for again", async () => {
  const desk = await openBook("one two");
  // Selects "one", which letters typed into the text by mistake would overwrite.
  desk.handle.getEditorRef()?.setSelection(1, 4);
  await userEvent.keyboard("{Control>}f{/Control}tw{Control>}h{/Control}");
  await expect.element(page.getByRole("textbox", { name: "Replace text" })).toBeVisible();
  await expect.element(findField).toHaveValue("tw");
  expect(desk.readText()).toBe("one two");
  await userEvent.keyboard("{Escape}");
  await expect.poll(hasTextFocus).toBe(true);
  expect(desk.handle.getEditorRef()?.getState()?.selection.toJSON()).toEqual({
    type: "text",
    anchor: 5, // before the word that was found
    head: 5,
  });
  // The caret is now at 6, behind the start of the only match at 5, so the search wraps round to
  // it.
  await userEvent.keyboard("{ArrowRight}{Control>}f{/Control}");
  await expect.element(findField).toHaveValue("tw");
  await expect.element(shownMatches).toHaveTextContent("1 of 1 matches");
  await page.getByTestId("toolbar-find").click();
  // Gives a late change of focus time to happen before the field is checked.
  await new Promise(requestAnimationFrame);
  await expect.element(findField).toHaveFocus();
});
