/*
 * Checks that positions and boxes worked out from the layout alone agree with those read from the
 * painted elements. Both tests start from `paint`, which runs the pipeline on one sample document,
 * and take the painted side as the measure. That side counts from the container and the layout
 * from a page's corner, so the page gap is taken off or added before they are compared.
 */
import { afterEach, expect, test } from "vitest";
import { schema } from "../../schema/schema";
import { drawnTable } from "../../schema/tables/testTables";
import { marked, p } from "../../schema/testDocs";
import { LayoutPipeline } from "../pipeline/LayoutPipeline";
import { getCaretFromDom } from "./findCaretRun";
import { clickToPosition, getCaretPosition, selectionToRects } from "./layoutGeometry";
import { createRenderedDomContext } from "./RenderedDomContext";

afterEach(() => document.body.replaceChildren());

const margins = { marginTop: 900, marginRight: 600, marginBottom: 900, marginLeft: 600 };
/**
 * For a line, 5560 - 2 * 600 = 4360 is left, so narrow that the sentence wraps.
 */
const SMALL_PAGES = { pageWidth: 5560, pageHeight: 3000, ...margins };
const SENTENCE = "And the evening and the morning were the first day, and it was good.";

/** Two pages, painted twice as large. */
function paint() {
  const container = document.createElement("div");
  const column = document.createElement("div");
  column.style.cssText = "position: absolute; transform: scale(2); transform-origin: 0 0";
  column.append(container);
  document.body.append(column);
  const doc = schema.node("doc", null, [
    p({}, SENTENCE),
    p({ alignment: "right" }, "right ", marked("large", { fontSize: { size: 40 } })),
    p({}),
    p({ pageBreakBefore: true, indentLeft: 600 }, "a", schema.node("hardBreak"), "b"),
    drawnTable("cell next"),
  ]);
  const pipeline = new LayoutPipeline();
  const setup = { document: null, sectionProperties: SMALL_PAGES, pageGap: 20 };
  pipeline.run(doc, setup, container, () => {});
  return { doc, pipeline, container };
}

test("the layout alone finds every place where the letters are painted", () => {
  const { doc, pipeline, container } = paint();
  const { pages = [], pageGap = 0 } = pipeline.layout ?? {};
  for (let pos = 1; pos < doc.content.size; pos++) {
    const { parent, depth } = doc.resolve(pos);
    const painted = parent.inlineContent && getCaretFromDom(container, pos);
    const page = painted && pages[painted.pageIndex];
    if (!page) continue;
    const pageTop = painted.pageIndex * (page.size.h + pageGap);
    const x = painted.x - pageGap;
    // Half the height is added so that the point lies inside the line, not on the border of two.
    // For the second page, the first one's height and one gap come off as well.
    const y = painted.y - pageGap - pageTop + painted.height / 2;
    const found = clickToPosition(pipeline, page, { x, y });
    // In a table the click has to find the right paragraph, not the exact letter, and
    // `getCaretPosition` gives null there.
    if (depth > 1) {
      expect(found && doc.resolve(found).parent, `position ${pos}`).toBe(parent);
      continue;
    }
    expect(found).toBe(pos);
    const caret = getCaretPosition(pipeline, pos);
    expect(Math.abs((caret?.x ?? 0) - x), `position ${pos}`).toBeLessThan(1);
    expect(caret?.pageIndex).toBe(painted.pageIndex);
  }
});

test("a range has the same boxes by the layout and on the painted pages", () => {
  const { pipeline, container } = paint();
  // The sentence has 68 letters, at 1 to 69, and the next paragraph's text begins at 71: so 74
  // lies behind "rig".
  const [from, to] = [10, SENTENCE.length + 6];
  const painted = createRenderedDomContext(container).getRectsForRange(from, to);
  const laidOut = selectionToRects(pipeline, from, to);
  // Two paragraphs of one line each would give two boxes; a third needs a wrapped line.
  expect(painted.length).toBeGreaterThan(2);
  expect(laidOut).toHaveLength(painted.length);
  for (const [index, { x, width }] of painted.entries()) {
    expect((laidOut[index]?.x ?? 0) + 20).toBeCloseTo(x, 0);
    expect(laidOut[index]?.width).toBeCloseTo(width, 0);
  }
});
