/*
 * Follows one render request through a layout that is outdated before it ends.
 */
import { expect, test } from "vitest";
import { LayoutSelectionGate } from "./LayoutSelectionGate";

test("renders once, when the pages show the newest text", () => {
  const gate = new LayoutSelectionGate();
  const rendered: string[] = [];
  gate.onRender(() => rendered.push(`text ${gate.getRenderSeq()}`));

  const first = gate.incrementStateSeq();
  gate.onLayoutStart();
  gate.incrementStateSeq(); // written while the pages are laid out
  gate.requestRender();
  gate.requestRender();
  // Layout 1 ends while the text is at 2, so the request goes on waiting.
  gate.onLayoutComplete(first);
  expect(rendered).toEqual([]);

  gate.onLayoutStart();
  gate.onLayoutComplete(gate.getStateSeq());
  expect(rendered).toEqual(["text 2"]);
});
