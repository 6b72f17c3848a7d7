/*
 * Runs the whole world map in a browser, from a book record to the canvas, the side panels and the
 * keyboard. The tests render through open, which wraps the map in a Workspace that writes reported
 * positions back into the book, so that a save returns to the map as props. Results are read from
 * the page by role and text, and from the list of saved reports. The notes themselves are drawn on
 * a canvas, so their places are worked out from the reports.
 */
import "../../ui/theme.css";
import { useState } from "react";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { BookRecord } from "../../services/records/bookRecord";
import type { WorldMapData } from "../../services/worldMapData";
import { WorldMap } from "./WorldMap";

/**
 * Both links meet at the bell, so that each note has a partner and none is filtered out from the
 * start.
 */
const story: WorldMapData = {
  nodes: [
    { id: "ines", name: "Ines", type: "Character" },
    { id: "bell", name: "Bell", type: "Item" },
    { id: "quay", name: "Quay", type: "Location" },
  ],
  links: [
    { source: "ines", target: "bell" },
    { source: "quay", target: "bell" },
  ],
};

const withMap = (worldMap: WorldMapData): BookRecord => ({
  id: "book",
  title: "Bells",
  manuscriptAnalysis: { worldMap },
});

/** Keeps what the map reports, as the workspace does. */
function Workspace({ first, onSave }: { first: BookRecord; onSave: (map: WorldMapData) => void }) {
  const [book, setBook] = useState(first);
  return (
    <WorldMap
      book={book}
      user={{}}
      onPositionsSave={(nodePositions, viewTransform) => {
        // Replaces the arrangement and keeps the nodes and links, so that a saved map can be
        // opened again as it is.
        const worldMap = { ...book.manuscriptAnalysis?.worldMap, nodePositions, viewTransform };
        onSave(worldMap);
        setBook({ ...book, manuscriptAnalysis: { worldMap } });
      }}
    />
  );
}

/** `saved` holds every report. */
function open(book: BookRecord) {
  const box = document.body.appendChild(document.createElement("div"));
  // Fills the viewport, so that the size set on the page is also the size of the map.
  box.style.cssText = "position: fixed; inset: 0";
  const root = createRoot(box);
  const close = () => {
    root.unmount();
    box.remove();
  };
  // This also runs after a test that has closed by itself. Unmounting a second time and removing a
  // detached box do nothing.
  onTestFinished(close);
  const saved: WorldMapData[] = [];
  root.render(<Workspace first={book} onSave={(worldMap) => saved.push(worldMap)} />);
  return { saved, close };
}

test("notes stay where the author puts them", async () => {
  await page.viewport(1200, 800);
  const { saved, close } = open(withMap(story));
  // Without saved places the map lays the notes out and reports once on its own. That report is
  // the base for the comparisons below.
  await expect.poll(() => saved.length).toBe(1);
  const canvas = page.elementLocator(document.querySelector(".world-map__area canvas")!);
  const { nodePositions: before, viewTransform } = saved[0]!;
  // Turns a stored place into a point on the canvas: scale by k, then shift by the view's offset.
  // With k 1 and an offset of 20, a note at x 100 is grabbed at 272 + 100 + 20 = 392.
  const placeOf = (id: string) => {
    const { k, x, y } = viewTransform!;
    // The controls take their width from the left of the map.
    return { x: 272 + before![id]!.x * k + x, y: before![id]!.y * k + y };
  };
  const target = { x: 700, y: 700 };
  await userEvent.dragAndDrop(canvas, canvas, {
    sourcePosition: placeOf("ines"),
    targetPosition: target,
  });
  // One report for the drag; a map that set itself going again would go on reporting.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(saved).toHaveLength(2);
  const after = saved[1]!.nodePositions!;
  expect(after.ines!.y).toBeGreaterThan(before!.ines!.y + 100);
  // Blanking the dragged note on both sides leaves the others to compare, and they must not have
  // moved at all.
  expect({ ...after, ines: null }).toEqual({ ...before, ines: null });

  close();
  const again = open(withMap(saved[1]!));
  await page.getByRole("button", { name: "Group" }).click();
  // Grouping all the notes leads to the same places as the first layout, which undoes the drag.
  // The last report is polled, as it comes some time after the click.
  await expect.poll(() => again.saved.at(-1)?.nodePositions).toEqual(before);
});

test("a character opens on a card, until Escape", async () => {
  open({
    ...withMap(story),
    pageCount: 2,
    pageCritiques: [{}],
    pageEntityMentions: [{ entities: ["Quay"] }, { entities: ["Ines", "Bell"] }],
  });
  // The first page names one of them only.
  await expect.element(page.getByRole("slider")).toHaveValue("2");
  // On page 1 only the quay has been introduced. Its partner, the bell, comes on page 2, so no
  // joined note is left and the message promises more later.
  await page.getByRole("slider").fill("1");
  await expect.element(page.getByText("No character connections found")).toBeVisible();
  await expect.element(page.getByText("They appear with the timeline")).toBeVisible();
  await page.getByRole("slider").fill("2");
  const entry = page.getByRole("button", { name: "Ines" });
  const card = page.getByRole("heading", { name: "Ines" });
  await entry.click();
  await expect.element(card).toBeVisible();
  await expect.element(page.getByText("Mentioned on 1 pages")).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.element(card).not.toBeInTheDocument();
  await entry.click();
  await page.getByRole("button", { name: "Close" }).click();
  // Closing the card by its button gives the focus to the canvas. With nothing selected, the arrow
  // goes to the first note, and the canvas takes its name as label; either of two names will do.
  await userEvent.keyboard("{ArrowDown}");
  await expect.element(page.getByRole("application", { name: /Ines|Bell/ })).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("application", { name: "Notes" })).toHaveFocus();

  // On a busy machine the key can come before the first frame.
  vi.spyOn(window, "requestAnimationFrame").mockReturnValue(0);
  // The spy sits on the window that the tests share, so the real frames have to come back
  // afterwards.
  onTestFinished(() => void vi.restoreAllMocks());
  // The event has to bubble, because React listens at the root and not on the button.
  entry.element().dispatchEvent(new MouseEvent("click", { bubbles: true }));
  await expect.element(card).toBeInTheDocument();
  document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true }));
  await expect.element(card).not.toBeInTheDocument();
});

test("a hidden note keeps its place when the others are grouped", async () => {
  const nodePositions = { ines: { x: 0, y: 0 }, bell: { x: 300, y: 0 }, quay: { x: 900, y: 9 } };
  const { saved } = open(withMap({ ...story, nodePositions }));
  await page.getByRole("checkbox", { name: "Location" }).click();
  await page.getByRole("button", { name: "Group" }).click();
  // The quay is off the map while its type is hidden, yet the report must still hold its place: a
  // report is the whole arrangement, not just what is shown.
  await expect.poll(() => saved.at(-1)?.nodePositions?.quay).toEqual({ x: 900, y: 9 });
  expect(saved.at(-1)!.nodePositions!.ines).not.toEqual({ x: 0, y: 0 });
});

// Neither book has an analysis, so the flag for a finished one alone decides between the two
// messages.
test.each<[string, BookRecord]>([
  ["Loading Graph...", { id: "book" }],
  ["No world map data available.", { id: "book", manuscriptAnalysisComplete: true }],
])("without a map it says %s", async (text, book) => {
  open(book);
  await expect.element(page.getByText(text)).toBeVisible();
});
