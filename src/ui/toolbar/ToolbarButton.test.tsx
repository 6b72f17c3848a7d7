/*
 * Renders the button to static markup and reads back the test id. An empty label falls back to the
 * title, and with neither there is no attribute, so the match yields undefined.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { ToolbarButton } from "./ToolbarButton";

test.each([
  ["Bold (Ctrl+B)", undefined, "toolbar-bold"],
  ["Clipboard History (off)", "", "toolbar-clipboard-history"],
  ["Exporting PDF…", "Export as PDF", "toolbar-export-as-pdf"],
  [undefined, undefined, undefined],
])("a button titled %s and named %s is found as %s", (title, ariaLabel, testId) => {
  const html = renderToStaticMarkup(<ToolbarButton title={title} ariaLabel={ariaLabel} />);
  expect(html.match(/data-testid="(.*?)"/)?.[1]).toBe(testId);
});
