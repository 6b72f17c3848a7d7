/*
 * Renders the chart in a real page with far more weeks than fit and measures the columns that are
 * drawn.
 */
import { expect, test } from "vitest";
import { openRoot } from "../../ui/rootFixture";
import Bars from "./Bars";

test("after years, the latest weeks still have bars that can be told apart", async () => {
  const { root, element } = await openRoot();
  const bars = Array.from({ length: 250 }, (_, week) => ({
    label: `${week}`,
    value: 1000 + week,
    isNow: week === 249,
  }));
  root.render(<Bars label="Words per week" bars={bars} height={80} />);
  const columns = () => [...element.querySelectorAll<SVGRectElement>(".recharts-bar rect")];
  // Waits for the drawing. Only the last of the 250 weeks is marked, so this also proves that the
  // latest weeks are the ones shown.
  await expect.poll(() => element.querySelector(".is-now")).toBeTruthy();
  expect(Math.min(...columns().map((column) => column.width.baseVal.value))).toBeGreaterThan(3);
});
