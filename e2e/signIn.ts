import type { Frame } from "playwright";

/** The first time, this creates the account. */
export async function signIn(page: Frame): Promise<void> {
  await page.getByRole("textbox", { name: "Email" }).fill("ruth@example.org");
  await page.getByLabel("Password", { exact: true }).fill("a lamp in the tower");
  await page.getByLabel("Password", { exact: true }).press("Enter");
}
