/*
 * Starts the program with an empty home folder, uploads a book and yields what the page noted
 * during each of four rounds of typing. The states pile up in one running program: panels stay
 * open when the overlays come on, and both remain when the processor is slowed, so the order of
 * the steps is part of what is measured. As a generator it prepares the next state only when the
 * caller asks for it, and a caller that leaves its loop early still sets off the clean-up.
 */
import { mkdtempSync, readFileSync } from "node:fs";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import type { Frame } from "playwright";
import { Application } from "../../e2e/application";
import { signIn } from "../../e2e/signIn";
import { type Notes, typeAt } from "./typeAt";

const PATIENCE_MS = 600_000;
/** What a new book or overlay sets going is over by then. */
const SETTLING_MS = 5000;
/** Of an old computer. */
const SLOWNESS = 4;

/**
 * Types in the middle of a book in the whole program: as it opens, with all panels at its sides, with
 * every overlay as well, and with all that on a slow computer.
 */
export async function* typeInProgram(book: string): AsyncGenerator<[state: string, Notes]> {
  const home = mkdtempSync(join(tmpdir(), "quillet-"));
  const program = await Application.start(home);
  const { page, window } = program;
  try {
    // Has to run before the upload: the first page's time is taken from changes seen by the
    // observer this script sets up.
    await page.evaluate(readFileSync(new URL("../benchPage.js", import.meta.url), "utf8"));
    await uploadBook(program, resolve(book));
    // Keys go through the window, since a frame has no keyboard; the frame is where the text is
    // found and the notes are read. With 101 pages laid out, 0.5 scrolls to index 50.
    yield ["in the whole program", await typeAt(window, 0.5, page)];
    await openPanels(page);
    yield ["with all panels open", await typeAt(window, 0.5, page)];
    await switchOverlaysOn(page);
    yield ["with everything on", await typeAt(window, 0.5, page)];
    const session = await window.context().newCDPSession(window);
    await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWNESS });
    yield [`${SLOWNESS} times slower`, await typeAt(window, 0.5, page)];
  } finally {
    // The program goes first, as it could still write into the folder being removed.
    await program.kill();
    await rm(home, { recursive: true, force: true, maxRetries: 20 });
  }
}

async function uploadBook(program: Application, book: string): Promise<void> {
  const { page } = program;
  await signIn(page);
  await page.getByRole("button", { name: "Upload", exact: true }).click();
  await program.chooseFile(book);
  await page.getByRole("dialog").getByRole("button", { name: "Upload" }).click();
  await page.locator(".layout-run-text").first().waitFor({ timeout: PATIENCE_MS });
  await page.waitForTimeout(SETTLING_MS);
}

async function openPanels(page: Frame): Promise<void> {
  await press(page, "Toggle Codex panel");
  await press(page, "Show Navigation");
  await page.waitForTimeout(SETTLING_MS);
}

async function switchOverlaysOn(page: Frame): Promise<void> {
  await press(page, "Run Analysis");
  await press(page, "Confirm & Run");
  const done = page.getByRole("heading", { name: "Analysis Complete" });
  // The click is the wait: Playwright holds it back until the heading shows, here for up to ten
  // minutes.
  await done.click({ timeout: PATIENCE_MS });
  await press(page, "Toggle analysis overlays panel");
  const overlays = page.getByRole("dialog", { name: "Analysis overlays" }).getByRole("switch");
  // A click flips a switch, so this counts on all of them being off before.
  for (const overlay of await overlays.all()) await overlay.click();
  await press(page, "Toggle analysis overlays panel");
  await page.waitForTimeout(SETTLING_MS);
}

const press = (page: Frame, name: string) =>
  page.getByRole("button", { name, exact: true }).click();
