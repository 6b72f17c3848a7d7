/*
 * Runs the toolbar in a real browser and checks that the button and the arrow key in the size
 * field report the same action.
 */
import "../../../ui/tokens.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { openRoot } from "../../../ui/rootFixture";
import type { FormatAction } from "../commands/formatCommands";
import { Toolbar } from "./Toolbar";

test.each([
  ["one size grows to the next one", 22, { type: "fontSize", value: 12 }],
  ["each of several sizes grows by itself", null, { type: "fontSizeStep" }],
])("%s", async (_what, fontSize, action) => {
  // The formatting given never changes, so both steps start from 22 half-points, which is 11
  // points, and both report 12.
  const actions: FormatAction[] = [];
  const { root } = await openRoot();
  root.render(<Toolbar currentFormatting={{ fontSize }} onFormat={(next) => actions.push(next)} />);
  await page.getByRole("button", { name: "Increase font size" }).click();
  await page.getByRole("button", { name: "Font size", exact: true }).click();
  await userEvent.keyboard("{ArrowUp}");
  expect(actions).toMatchObject([action, action]);
});
