/*
 * Checks that the text a screen reader reads agrees with the painted pages: its lines begin at the
 * same positions, and headings and tracked changes have roles that tell of them.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { marked, p } from "../../schema/testDocs";
import { openPages } from "../pagesFixture";

test("a screen reader finds the lines of the pages", async () => {
  const text = "The sea was at the door of the house before anybody had thought of it. ".repeat(4);
  const font = { fontFamily: { ascii: "Courier New" }, fontSize: { size: 20 } };
  const editor = await openPages([p({}, marked(text, font)), p({ alignment: "both" }, text)]);
  const view = editor.getView();
  const runs = [...document.querySelectorAll<HTMLElement>(".layout-line > .layout-run")];
  const starts = runs.map((run) => Number(run.dataset.pmStart));
  // A top not met before belongs to the first character of a line; the characters after it on that
  // line share it.
  const heights = new Set<number>();
  const found: number[] = [];
  view?.state.doc.descendants((node, pos) => {
    for (let index = 0; index < (node.text?.length ?? 0); index++) {
      // Side 1 asks for the character behind the position. Where a line wraps, the other side
      // could give the end of the line above.
      const { top } = view.coordsAtPos(pos + index, 1);
      if (!heights.has(top)) found.push(pos + index);
      heights.add(top);
    }
  });
  // Without this, two empty lists would count as equal.
  expect(starts.length).toBeGreaterThan(6);
  expect(found).toEqual(starts);
});

test("a screen reader hears of headings and tracked changes", async () => {
  const change = { revisionId: 1, author: "Ruth", date: null };
  await openPages([
    p({ styleId: "Heading2" }, "The Storm"),
    p({}, marked("new", { insertion: change }), marked("old", { deletion: change })),
  ]);
  await expect.element(page.getByRole("heading", { level: 2 })).toHaveTextContent("The Storm");
  await expect.element(page.getByRole("insertion")).toHaveTextContent("new");
  await expect.element(page.getByRole("deletion")).toHaveTextContent("old");
});
