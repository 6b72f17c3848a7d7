/*
 * Presses keys in an editor with painted pages and checks where the caret lands. `walk` sends the
 * keys one by one and lets a frame pass after each, then `describeSelection` puts the result into
 * a short text such as "1:15". Several tests share `TEXT`, so a change to it shifts the line
 * numbers and positions they expect. Where no frame may pass in between, tests call `press`
 * themselves and read the state at once.
 */
import { expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { schema, singletonManager } from "../../schema/schema";
import { drawnTable } from "../../schema/tables/testTables";
import { p, row, show } from "../../schema/testDocs";
import { openPages } from "../pagesFixture";
import type { PagedEditorHandle } from "../pipeline/PagedEditorHandle";

const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"/>')}`;

/** A paragraph with lines of so many letters, all equally wide: two words of 30 need two lines. */
const lines = (...lengths: number[]) =>
  p({}, lengths.map((length) => "n".repeat(length)).join(" "));

/** Lines 0 to 18, the last of them on a second page; 5 to 8 are the cells of a table. */
const TEXT = [
  lines(30, 30, 10),
  p({}),
  lines(20),
  p({}, schema.node("image", { src: PICTURE, width: 60, height: 30 }), "nn"),
  drawnTable("a b / c d"),
  lines(5),
  lines(30, 30, 30),
  lines(30, 30, 30),
  lines(30, 30, 30),
];

function press(editor: PagedEditorHandle, key: string, held: KeyboardEventInit = {}): void {
  const options = { key, bubbles: true, cancelable: true, ...held };
  // The handlers have run when `dispatchEvent` returns. To an event made by a script the browser
  // adds no caret move of its own.
  editor.getView()?.dom.dispatchEvent(new KeyboardEvent("keydown", options));
}

/** Tells what is selected after every key, as soon as it is drawn. */
async function walk(editor: PagedEditorHandle, keys: readonly string[], shiftKey = false) {
  const reached: string[] = [];
  for (const key of keys) {
    press(editor, key, { shiftKey });
    await new Promise(requestAnimationFrame);
    reached.push(describeSelection(editor));
  }
  return reached.join(" ");
}

/** The number of the painted line with the caret and that of the letters before it, or a range. */
function describeSelection(editor: PagedEditorHandle): string {
  const { type, anchor, head } = editor.getState()?.selection.toJSON() ?? {};
  if (type === "cell") return `cells ${anchor}-${head}`;
  if (anchor !== head) return `${anchor}-${head}`;
  const caret = document.querySelector("[data-testid=caret]")?.getBoundingClientRect();
  if (!caret) return "no caret";
  const middle = caret.top + caret.height / 2;
  const painted = [...document.querySelectorAll(".layout-line")];
  const index = painted.findIndex((line) => {
    const { left, right, top, bottom } = line.getBoundingClientRect();
    return top <= middle && middle <= bottom && left - 1 <= caret.x && caret.x <= right + 10;
  });
  const start = painted[index]?.querySelector("[data-pm-start]")?.getAttribute("data-pm-start");
  return `${index}:${start ? head - Number(start) : 0}`;
}

const LINE_BY_LINE =
  "0:15 1:15 2:0 3:15 4:3 5:1 7:1 9:5 10:15 11:15 12:15 13:15 14:15 15:15 16:15 17:15 18:15";

test.each([1, 1.5])("at a zoom of %s the caret walks down and up in its column", async (zoom) => {
  const editor = await openPages(TEXT, { zoom });
  editor.setSelection(16);
  const places = LINE_BY_LINE.split(" ");
  // These are 17 keys for 16 steps: the last finds no line below and the caret stays at "18:15".
  const down = await walk(editor, Array(places.length).fill("ArrowDown"));
  expect(down).toBe([...places.slice(1), places.at(-1)].join(" "));
  const up = await walk(editor, Array(places.length - 1).fill("ArrowUp"));
  expect(up).toBe(places.slice(0, -1).reverse().join(" "));
});

test.each([
  ["from the start of a wrapped line", 40, "Home ArrowUp ArrowDown ArrowDown", "1:0 0:0 1:0 2:0"],
  ["from the end of a wrapped line", 5, "End ArrowDown ArrowUp ArrowUp", "0:31 1:31 0:31 0:31"],
  ["in a new column after another key", 40, "ArrowDown Home ArrowUp", "2:0 2:0 1:0"],
  ["by as much as the view shows", 16, "PageDown PageUp", "18:15 0:15"],
])("the caret moves %s", async (_how, pos, keys, places) => {
  const editor = await openPages(TEXT);
  editor.setSelection(pos);
  expect(await walk(editor, keys.split(" "))).toBe(places);
});

// From 99, before the picture, the selection passes over the whole table to 130, the start of the
// next paragraph. Within a cell of one line there is no line to go to, so the key is left to the
// toolkit, which selects from cell 105 to cell 117.
test.each([
  ["line by line", 16, "ArrowDown ArrowDown ArrowUp", "16-47 16-75 16-47"],
  ["across a table", 99, "ArrowDown ArrowDown ArrowUp", "99-130 99-137 99-130"],
  ["by the cells of a table", 107, "ArrowDown ArrowUp", "cells 105-117 cells 105-105"],
])("with Shift it selects %s", async (_how, pos, keys, selected) => {
  const editor = await openPages(TEXT, { extensionManager: singletonManager });
  editor.setSelection(pos);
  expect(await walk(editor, keys.split(" "), true)).toBe(selected);
});

test("held down, a key turns no more pages than the author sees", async () => {
  const editor = await openPages(Array.from({ length: 200 }, () => lines(5)));
  const turnPage = (repeat: boolean) => {
    press(editor, "PageDown", { repeat });
    return editor.getState()?.selection.head;
  };
  editor.setSelection(1);
  const next = turnPage(false);
  // No frame has run since the first key, so both repeats are swallowed.
  expect([turnPage(true), turnPage(true)]).toEqual([next, next]);
  await new Promise(requestAnimationFrame);
  expect(turnPage(true)).toBeGreaterThan(next ?? 0);
});

test("a field is one thing, also where it fills lines of its own", async () => {
  const words = Array(3).fill("n".repeat(30)).join(" ");
  const field = schema.node("field", { displayText: words });
  const editor = await openPages([p({}, "nn ", field, ", n")]);
  editor.setSelection(4);
  expect(await walk(editor, ["ArrowDown", "ArrowUp"])).toBe("2:1 0:3");
  // From 4, one step right passes the field with its 92 letters, and the first n lands behind it.
  // Two steps left pass that n and the field, so the second lands before it.
  await userEvent.keyboard("{ArrowRight}n{ArrowLeft}{ArrowLeft}n");
  expect(show(editor.getState())).toBe("nn n|field()n, n");
});

test("it goes on with a table cell on the next page before it goes to the cell beside", async () => {
  const editor = await openPages([row("n".repeat(10).concat(" ").repeat(40), "b")]);
  editor.setSelection(4);
  const painted = [...document.querySelectorAll("[data-cell-index='0'] .layout-line")];
  // One key fewer than the cell has lines should end on its last line. The caret starts at the
  // left edge, so it arrives at that line's first position.
  await walk(editor, Array(painted.length - 1).fill("ArrowDown"));
  expect(document.querySelectorAll("[data-cell-index='0']").length).toBeGreaterThan(1);
  const lastStart = painted.at(-1)?.firstElementChild?.getAttribute("data-pm-start");
  expect(editor.getState()?.selection.head).toBe(Number(lastStart));
});

test("it finds its line on pages that are not painted yet", async () => {
  const chapter = p({ pageBreakBefore: true }, "nn");
  const editor = await openPages(Array(40).fill(chapter));
  const pressAtOnce = (key: string) => {
    press(editor, key);
    return editor.getState()?.selection.head;
  };
  // Each paragraph takes 4 positions, so 30 * 4 + 2 = 122 lies between the two letters of the one
  // with index 30.
  editor.setSelection(30 * 4 + 2);
  expect(pressAtOnce("ArrowUp")).toBe(29 * 4 + 2);
  expect(pressAtOnce("ArrowDown")).toBe(30 * 4 + 2);

  const state = editor.getState();
  // The split puts the caret at 124, the start of the new paragraph, and the next key comes before
  // a frame. The column is taken afresh there, so ArrowUp leads to 121; the old one would lead to
  // 122.
  if (state) editor.dispatch(state.tr.split(30 * 4 + 2));
  expect(pressAtOnce("ArrowUp")).toBe(30 * 4 + 1);
});
