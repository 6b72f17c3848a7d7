/*
 * Takes a component through a failed render, a second try and a message with details, in a real
 * browser. The boundary stands inside the provider, so the provider stays mounted while the panel
 * is shown, and the repaired component finds its context again.
 */
import { useContext } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { page } from "vitest/browser";
import { openRoot } from "../../../ui/rootFixture";
import { ErrorBoundary } from "./ErrorBoundary";
import { ErrorContext, ErrorProvider } from "./ErrorProvider";

/**
 * A plain variable, not state: changing it draws nothing until "Try Again" renders the component
 * anew.
 */
let isBroken = true;

function Speaker() {
  const errors = useContext(ErrorContext);
  if (isBroken) throw new Error("No ink");
  return (
    <button type="button" onClick={() => errors?.showError("Not saved", "The disk is full")}>
      Save
    </button>
  );
}

test("what can't be drawn is tried again, and then speaks to the author", async () => {
  // Keeps the expected error out of the test's output.
  vi.spyOn(console, "error").mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const { root } = await openRoot();
  const onError = vi.fn<(error: Error) => void>();
  root.render(
    <ErrorProvider>
      <ErrorBoundary onError={onError}>
        <Speaker />
      </ErrorBoundary>
    </ErrorProvider>,
  );
  await expect.element(page.getByText("Error: No ink")).toHaveTextContent("Component Stack:");
  expect(onError.mock.lastCall?.[0].message).toBe("No ink");

  isBroken = false;
  await page.getByRole("button", { name: "Try Again" }).click();
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByRole("button", { name: "Show details" }).click();
  await expect.element(page.getByText("The disk is full")).toBeVisible();
  await page.getByRole("button", { name: "Dismiss" }).click();
  // Asked without waiting: the container leaves out a dismissed message at once, though the
  // manager keeps it for another 300 ms.
  expect(page.getByRole("alert").query()).toBeNull();
});
