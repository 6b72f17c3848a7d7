/*
 * Drives the table selection hook through a small menu in a real browser page. The menu keeps the
 * document in React state and feeds each change back to the hook, so a click shows the selection
 * and the document after a full round trip. The steps build on one another in a single rendered
 * menu.
 */
import { useState } from "react";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import type { Document } from "../../../model/document";
import { DEFAULT_THEME } from "../../../model/read/parseTheme";
import type { TableCell } from "../../../model/table";
import { openRoot } from "../../../ui/rootFixture";
import { useTableSelection } from "./useTableSelection";

const cell: TableCell = { type: "tableCell", content: [] };
/**
 * The paragraph before the table shows that tables are numbered apart from other blocks: the table
 * is block 1 but table 0.
 */
const book: Document = {
  package: {
    document: {
      content: [
        { type: "paragraph", content: [] },
        { type: "table", rows: [{ type: "tableRow", cells: [cell, cell] }] },
      ],
    },
    theme: DEFAULT_THEME,
    numbering: { abstractNums: [], nums: [] },
    relationships: new Map(),
    media: new Map(),
  },
};

function TableMenu() {
  const [document, setDocument] = useState(book);
  // Passing the setter closes the loop: the next render gives the hook the changed document.
  const selection = useTableSelection({ document, onChange: setDocument });
  const { rowIndex, context } = selection.state;
  return (
    <>
      <output>
        {context ? `row ${rowIndex} of ${context.rowCount}` : "nothing selected"}, blocks:{" "}
        {document.package.document.content.length}
      </output>
      <button type="button" onClick={() => selection.handleCellClick(0, 0, 1)}>
        select
      </button>
      {["addRowAbove", "deleteRow", "deleteTable"].map((action) => (
        <button type="button" key={action} onClick={() => selection.handleAction(action)}>
          {action}
        </button>
      ))}
    </>
  );
}

test("the selected cell follows the actions on its table", async () => {
  const { root } = await openRoot();
  root.render(<TableMenu />);
  // The order matters. The first deleteTable has no selection and must change nothing; the last
  // select comes when the table is gone and must select nothing.
  for (const [button, expected] of [
    ["deleteTable", "nothing selected, blocks: 2"],
    ["select", "row 0 of 1, blocks: 2"],
    ["addRowAbove", "row 1 of 2, blocks: 2"],
    ["deleteRow", "row 0 of 1, blocks: 2"],
    ["deleteTable", "nothing selected, blocks: 1"],
    ["select", "nothing selected, blocks: 1"],
  ] as const) {
    await page.getByRole("button", { name: button }).click();
    // An output element has the role "status", and expect.element retries until the text fits,
    // which covers the render after the click.
    await expect.element(page.getByRole("status")).toHaveTextContent(expected);
  }
});
