/*
 * Checks in a browser that what is drawn through drawOnPages catches up after scrolling, resizing,
 * writing and moved positions. drawWords builds the pages and notes the start and width found for
 * each line, and isUpToDate compares these notes with the page. Each case lets the first drawings
 * finish, acts once and polls until both agree.
 */
import { expect, onTestFinished, test } from "vitest";
import { drawOnPages, redrawUnsettled } from "./PaintedPages";
import type { PaintedText } from "./PaintedTextReader";

/** Nine painted pages with a word each, and a drawing that notes for every word what it has found. */
function drawWords() {
  const column = document.body.appendChild(document.createElement("div"));
  const container = column.appendChild(document.createElement("div"));
  container.innerHTML = Array.from(
    { length: 9 },
    (_, index) => `<div style="height: 600px"><div class="layout-page-content"><p><span
      class="layout-line"><span class="layout-run-text" data-pm-start="${10 * index}"
      data-pm-end="${10 * index + 5}">Bells</span></span></p></div></div>`,
  ).join("");
  const runs = [...container.querySelectorAll<HTMLElement>(".layout-run-text")];
  const describe = (from: unknown, width: number) => `${from} ${width.toFixed(0)}`;
  const drawn = new Map<Element, string>();
  const draw = ({ runs, measure }: PaintedText) => {
    const found = runs.map((run) => {
      const text = describe(run.from, run.getBox(run, measure).width);
      return [run.line.element, text] as const;
    });
    return () => found.forEach(([line, text]) => drawn.set(line, text));
  };
  // One function can serve as both: after a letter it gets the runs of the changed lines alone,
  // and the notes on the other lines stay in the map.
  const stop = drawOnPages(container, draw, draw);
  onTestFinished(() => {
    stop();
    column.remove();
  });
  const isUpToDate = () =>
    runs.every((run) => {
      const { top, bottom, width } = run.getBoundingClientRect();
      const isSeen = bottom > 0 && top < innerHeight;
      // Words outside the window count as up to date, because text is only read near it.
      return !isSeen || drawn.get(run.parentElement!) === describe(run.dataset.pmStart, width);
    });
  return { column, container, runs, isUpToDate };
}

type Desk = ReturnType<typeof drawWords>;

const write = ({ runs }: Desk) => {
  // As long as the word before, so the positions stay right and only the width differs.
  (runs[0]!.firstChild as Text).data = "Tower";
};
const moveText = ({ runs }: Desk) => {
  // The observer watches styles, children and text but not this attribute, so moving 10 to 11
  // alone draws nothing.
  for (const run of runs) run.dataset.pmStart = `${Number(run.dataset.pmStart) + 1}`;
};

test.each<[string, (desk: Desk) => void]>([
  ["scrolls", () => scrollTo(0, 2000)],
  ["makes the pages larger", ({ column }) => column.style.setProperty("font-size", "40px")],
  ["writes", write],
  [
    "moves the text",
    (desk) => {
      // No painting has been handled since the last full drawing, so it counts as unsettled and
      // redrawUnsettled draws again.
      moveText(desk);
      redrawUnsettled(desk.container);
    },
  ],
  [
    "moves the text and writes",
    (desk) => {
      moveText(desk);
      // Only the first line reports a change, but while the drawing is unsettled this draws all
      // lines, and so the moved positions of the others are read too.
      write(desk);
    },
  ],
])("what is drawn on the text follows when one %s", async (_what, act) => {
  const desk = drawWords();
  // The browser tells the first size of the pages a little later, and all is drawn again.
  for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  // Must hold before the act, or a late first drawing could be what satisfies the poll.
  expect(desk.isUpToDate()).toBe(true);
  act(desk);
  await expect.poll(desk.isUpToDate).toBe(true);
});
