/*
 * Drives the page popover through real keystrokes, from the navigator's button to the reported
 * page or the refusal. Each case starts on page 4 of 9 with the popover open.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { openRoot } from "../../../ui/rootFixture";
import { PageNavigator } from "./PageNavigator";

const onNavigate = vi.fn<(page: number) => void>();
const field = page.getByRole("textbox", { name: "Page number" });

beforeEach(async () => {
  // The mock is shared by the cases, so earlier calls must go before a new one counts its own.
  onNavigate.mockClear();
  const { root } = await openRoot();
  root.render(<PageNavigator currentPage={4} totalPages={9} onNavigate={onNavigate} />);
  await page.getByRole("button", { name: "Page 4 of 9" }).click();
  // Keystrokes go to whatever has focus, so typing has to wait for the field.
  await expect.element(field).toHaveFocus();
});

test.each([
  ["12", "Page must be 1-9"],
  ["0", "Page must be 1-9"],
  ["abc", "Please enter a number"],
])("the page %s is refused", async (text, message) => {
  await userEvent.keyboard(`${text}{Enter}`);
  await expect.element(page.getByRole("alert")).toHaveTextContent(message);
  expect(onNavigate).not.toHaveBeenCalled();
});

// Backspace empties the selected text, so the step starts at page 1.
test.each([
  ["7x", 7],
  ["{ArrowUp}", 5],
  ["{Backspace}{ArrowUp}", 1],
  ["-1{ArrowDown}", 1],
  ["9{ArrowUp}", 9],
])("%s leads to page %d", async (keys, number) => {
  await userEvent.keyboard(`${keys}{Enter}`);
  expect(onNavigate.mock.calls).toEqual([[number]]);
  await expect.element(field).not.toBeInTheDocument();
});
