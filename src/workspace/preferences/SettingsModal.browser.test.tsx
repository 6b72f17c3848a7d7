import "../../ui/tokens.css";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { UserProfile } from "../../services/records/userProfile";
import { openRoot } from "../../ui/rootFixture";
import { AppStore } from "../app/AppStore";
import { handleSaveSettings } from "../app/session";
import { preferencesOf } from "./preferencesOf";
import { SettingsModal } from "./SettingsModal";

test("every preference has a control that changes it for good", async () => {
  const headers = { "Content-Type": "application/json" };
  // Sends the request's own body back as the answer, so what the store receives is what the dialog
  // sent.
  vi.stubGlobal(
    "fetch",
    async (_url: string, { body }: RequestInit) => new Response(body, { headers }),
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  const app = new AppStore();
  app.set({ token: "a token" });
  const user = { editingEnabled: true };
  const { root } = await openRoot();
  root.render(
    <SettingsModal
      user={user}
      onClose={() => {}}
      onSave={(settings) => handleSaveSettings(app, settings)}
    />,
  );
  // The main dialog comes first. Each section then lies on top of it, which is why the last dialog
  // is taken, and is closed before the next is opened.
  await changeAll(await page.getByRole("dialog").findElement());
  for (const section of ["Manage effects", "Manage helper"]) {
    await page.getByRole("button", { name: section }).click();
    await changeAll(await page.getByRole("dialog").last().findElement());
    await page.getByRole("button", { name: "Done" }).click();
  }
  await page.getByRole("button", { name: "Save Preferences" }).click();

  await expect.poll(() => app.state.user).toBeDefined();
  // Both sides are lists of strings such as `language: "en-GB"`, and one found in both was not
  // changed. A preference that is a record counts as one: a single change in it is enough.
  const before = chosenBy(user);
  expect(chosenBy(app.state.user!).filter((preference) => before.includes(preference))).toEqual([]);
});

/**
 * Works if no list starts on its last option and no slider at its upper end, since neither would
 * change then. The queries return fixed lists, so a button that becomes unpressed through an
 * earlier click is not pressed in the same round.
 */
async function changeAll(dialog: Element) {
  const find = (selector: string) => dialog.querySelectorAll<HTMLElement>(selector);
  for (const list of find("[role=combobox]")) {
    list.click();
    await page.getByRole("option").last().click();
  }
  for (const slider of find("[type=range]")) {
    slider.focus();
    await userEvent.keyboard("{ArrowRight}");
  }
  for (const button of find("[role=switch], [aria-pressed=false]")) button.click();
}

const chosenBy = (user: UserProfile) =>
  Object.entries(preferencesOf(user)).map(([name, value]) => `${name}: ${JSON.stringify(value)}`);
