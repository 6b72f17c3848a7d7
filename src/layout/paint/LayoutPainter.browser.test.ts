/*
 * Runs two paragraphs through the real measuring and layout code and follows one painter through
 * its whole life: before it is mounted, after painting and after unmounting. Each paragraph asks
 * for a page break before it, so each is expected on a page of its own.
 */
import { expect, test } from "vitest";
import type { FlowBlock } from "../flow/flowBlock";
import { measureBlocks } from "../measure/measureBlocks";
import { layoutDocument } from "../paginate/layoutDocument";
import { createBlockLookup } from "./blockLookup";
import { LayoutPainter } from "./LayoutPainter";

test("paints the text of a layout while it has a container", () => {
  const blocks = ["one", "two"].map(
    (text, index): FlowBlock => ({
      kind: "paragraph",
      id: `block-${index}`,
      runs: [{ kind: "text", text }],
      attrs: { pageBreakBefore: true },
    }),
  );
  const measures = measureBlocks(blocks, 624);
  const layout = layoutDocument(blocks, measures);
  const painter = new LayoutPainter({ pageGap: 10, containerBackground: "red" });
  painter.setBlockLookup(createBlockLookup(blocks, measures));
  expect(() => painter.paint(layout)).toThrow("LayoutPainter: not mounted");

  const container = document.createElement("div");
  painter.mount(container);
  painter.paint(layout);
  // Painting again replaces the pages of the first time, so two children are expected below and
  // not four.
  painter.paint(layout);
  expect([...container.children].map((page) => page.textContent)).toEqual(["one", "two"]);
  expect(container.style.backgroundColor).toBe("red");
  expect(painter.getPageCount()).toBe(2);
  // Indices count from 0, so 1 is the second and last page.
  expect(painter.getPageElement(1)).toBe(container.lastElementChild);

  painter.unmount();
  expect(container.childElementCount).toBe(0);
  expect(painter.getPageElement(1)).toBeUndefined();
});
