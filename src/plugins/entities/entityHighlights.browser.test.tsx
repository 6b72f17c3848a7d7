/*
 * Runs the real editor in a browser and checks that highlight boxes lie on the right letters while
 * the text, window size and scroll position change. It compares geometry, not plugin state: each
 * letter on screen is measured against the boxes, and the covered letters are joined per line. The
 * steps of the test build on each other, each going on with the document and view that the one
 * before has left.
 */
import type { EditorView } from "prosemirror-view";
import { expect, onTestFinished, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import { PluginHost } from "../../editor/widget/plugins/PluginHost";
import { paragraph } from "../../editor/widget/widgetFixture";
import { makeDocx } from "../../model/read/docxFixture";
import { openRoot } from "../../ui/rootFixture";
import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import { createEntityHighlightPlugin } from "./createEntityHighlightPlugin";
import { updateEntityHighlightEntities } from "./entityHighlightState";
import { onEntitySelection } from "./entitySelection";
import type { EntityMatch } from "./findEntities";

const plugins = [createEntityHighlightPlugin()];
/**
 * Of each line only the second "Rose" is to be marked. "Rose petals" is found as a whole but is
 * not in the lookup, as it stands only in `otherPhrases`. Both "rose" are dropped because a
 * character's name in lower case counts as a common word.
 */
const ROSE: AnalysisEntity = {
  id: "r",
  canonicalName: "Rose",
  aliases: [],
  type: "Character",
  matchPatterns: ["Rose"],
  otherPhrases: ["Rose petals"],
};
/** Fifteen small pages: those far from the view are not painted. */
const SECTION = '<w:sectPr><w:pgSz w:w="9000" w:h="6000"/></w:sectPr>';
const BOOK = Array.from({ length: 150 }, (_, index) =>
  paragraph(`${index}: Rose petals fell, Rose rose, and rose.`),
);

/**
 * Resolves only when all 150 paragraphs are in the document, so that the tests do not begin with a
 * part of the book.
 */
async function openBook() {
  const { element, root } = await openRoot();
  const bytes = await makeDocx(BOOK.join("") + SECTION);
  const view = await new Promise<EditorView>((resolve) => {
    root.render(
      <PluginHost plugins={plugins}>
        <DocxEditor documentBuffer={bytes.buffer} onEditorViewReady={resolve} />
      </PluginHost>,
    );
  });
  // The beginning of a long text comes first.
  await expect.poll(() => view.state.doc.childCount).toBe(BOOK.length);
  return { element, view };
}

/** The marked letters of each line in the window. */
function readMarkedTexts(): string[] {
  const boxes = findInWindow(".highlight-box").map((box) => box.getBoundingClientRect());
  return findInWindow(".layout-page-content .layout-line").map((line) => readLetters(line, boxes));
}

/**
 * Elements cut off by the edge of the window are left out, since a line could be there without its
 * box or a box without its line.
 */
const findInWindow = (selector: string) =>
  [...document.querySelectorAll(selector)].filter((element) => {
    const { top, bottom } = element.getBoundingClientRect();
    return top > 0 && bottom < innerHeight;
  });

/**
 * Measures one letter at a time with a range. A letter counts as marked when its centre is inside
 * a box, so a box may be off by less than half a letter before the text read here changes.
 */
function readLetters(line: Element, boxes: readonly DOMRect[]): string {
  let text = "";
  const range = document.createRange();
  for (const { firstChild: letters } of line.querySelectorAll(".layout-run-text")) {
    // An empty run has no text node. Its length then counts as 0 and the loop never reaches
    // `letters`.
    for (let index = 0; index < (letters?.textContent?.length ?? 0); index++) {
      range.setStart(letters!, index);
      range.setEnd(letters!, index + 1);
      const letter = range.getBoundingClientRect();
      const x = (letter.left + letter.right) / 2;
      const y = (letter.top + letter.bottom) / 2;
      const isMarked = boxes.some(
        ({ left, right, top, bottom }) => x > left && x < right && y > top && y < bottom,
      );
      if (isMarked) text += range.toString();
    }
  }
  return text;
}

/**
 * A whole line without a mark adds "" to the set, and a window without lines leaves it empty; both
 * fail. So every line in view must have exactly one marked "Rose".
 */
const seesOnlyRose = () => expect.poll(() => [...new Set(readMarkedTexts())]).toEqual(["Rose"]);

test("marks stay on their words while one writes, scrolls and clicks", async () => {
  const { element, view } = await openBook();
  updateEntityHighlightEntities(view, [ROSE]);
  await seesOnlyRose();

  await userEvent.keyboard("My ");
  // Two frames let the editor paint. The check after them does not poll, so the marks have to be
  // moved along with the text by then, without waiting for a new scan.
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
  expect(new Set(readMarkedTexts())).toEqual(new Set(["Rose"]));

  const clicked: (EntityMatch | null)[] = [];
  // `onEntitySelection` gives back the function that ends the listening, which runs when the test
  // is over.
  onTestFinished(onEntitySelection((match) => clicked.push(match)));
  // A new scan can give its box to another mention.
  const clickFirst = () => {
    // The boxes are looked up anew for each click, and the topmost one is taken by its place on
    // screen, not by its order in the page.
    const boxes = [...element.querySelectorAll<HTMLElement>(".highlight-box")];
    const top = Math.min(...boxes.map((box) => box.getBoundingClientRect().top));
    return userEvent.click(boxes.find((box) => box.getBoundingClientRect().top === top)!);
  };
  await clickFirst();
  const [match] = clicked;
  // Reads the text at the match's positions in the current document, which shows that they take
  // the typed "My " into account.
  expect(match && view.state.doc.textBetween(match.from, match.to)).toBe("Rose");
  const caret = view.state.selection.head;
  // The click must also put the caret inside the word, not just select the mention.
  expect(match && match.from < caret && caret < match.to).toBe(true);
  // The second click on the same mention takes the selection back, which listeners hear as null.
  await clickFirst();
  expect(clicked[1]).toBeNull();

  // Another window size moves the lines, so the boxes have to be placed again.
  await page.viewport(800, 700);
  await seesOnlyRose();
  // To pages that are painted already, and to one that is painted only now.
  element.querySelectorAll(".layout-page")[3]?.scrollIntoView();
  await seesOnlyRose();
  [...element.querySelectorAll(".layout-page")].at(-1)?.scrollIntoView();
  await seesOnlyRose();

  updateEntityHighlightEntities(view, []);
  // Each line without marks reads as "", so the joined text is empty once the last box is gone.
  await expect.poll(() => readMarkedTexts().join("")).toBe("");
});
