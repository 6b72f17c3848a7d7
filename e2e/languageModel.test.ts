/*
 * Checks what becomes of a language model's answer in three cases: it replaces a passage,
 * continues it, or is only shown. `ask` sets the answer and works the panel up to "Generate"; the
 * test then takes the answer over, or just waits to see it.
 */
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { runModel } from "../service/model/modelFixture";
import { readBook } from "./readBook";
import { signIn } from "./signIn";
import { makeHomeFolder, startApplication } from "./startApplication";

test("with a language model an author rewrites, continues and asks about a passage", async () => {
  const home = makeHomeFolder();
  const service = join(home, "Quillet", "service");
  mkdirSync(service, { recursive: true });
  const model = await runModel(service);
  const { page, window } = await startApplication(home);
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  const ask = async (action: string, answer: string) => {
    // Set before "Generate" is pressed, so that the request already finds it.
    model.answer = `<answer>${answer}</answer>`;
    await window.keyboard.press("Control+Shift+A");
    await press("More ▾");
    await press(action);
    await press("Generate");
  };
  await signIn(page);
  await page.getByRole("button", { name: "Open" }).first().click();
  await page.getByText("In the whole of his working life").last().click();

  await ask("Simplify language", "Tobias Brock was wrong once.");
  await press("Accept");
  // The newlines on both sides show that the answer has become a whole paragraph.
  await expect.poll(() => readBook(page)).toContain("\nTobias Brock was wrong once.\n");
  await ask("Continue writing", "Nobody knew.");
  await press("Nobody knew.");
  // The continuation joins the same paragraph, after a space that the model did not send.
  await expect.poll(() => readBook(page)).toContain("was wrong once. Nobody knew.\n");
  await ask("Explain what's wrong", "The end comes too early.");
  await page.getByText("The end comes too early.").waitFor();
});
