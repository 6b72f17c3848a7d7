/*
 * Checks in the browser that the page setup dialog tells three kinds of failure and can be used
 * again after each. An answer of null stands for a promise that rejects.
 */
import "../../ui/tokens.css";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { openRoot } from "../../ui/rootFixture";
import { UNKNOWN_PAGE } from "./docxPageGeometry";
import { PageSetupModal } from "./PageSetupModal";

test.each([
  ["is refused", { ok: false, multiSection: true }, "Remove section breaks first."],
  ["can't be written", { ok: false, multiSection: false }, "Couldn't parse the manuscript"],
  ["fails", null, "Something went wrong applying the page setup."],
])("a page setup that %s is told, and can be tried again", async (_how, answer, text) => {
  const { root } = await openRoot();
  // Replaced as soon as the promise below is made, since its executor runs at once. The test
  // thereby decides when onApply settles.
  let reply = () => {};
  const answered = new Promise<NonNullable<typeof answer>>((resolve, reject) => {
    reply = () => (answer ? resolve(answer) : reject(new Error("No room on the disk")));
  });
  // Apply is disabled while no preset is chosen, so the page is given one.
  root.render(
    <PageSetupModal
      current={{ ...UNKNOWN_PAGE, presetId: "a5" }}
      onClose={() => root.render(null)}
      onApply={() => answered}
    />,
  );
  await page.getByRole("button", { name: "Apply" }).click();
  await page.getByRole("button", { name: "Confirm" }).click();
  // The answer is still held back here; otherwise this state could pass unseen.
  await expect.element(page.getByRole("button", { name: "Applying…" })).toBeDisabled();
  reply();
  await expect.element(page.getByText(text)).toBeVisible();
  await expect.element(page.getByRole("button", { name: "Apply" })).toBeEnabled();
});
