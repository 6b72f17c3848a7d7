/*
 * Prints small pages with an installed Chromium and checks the PDF, the errors and the clean-up of
 * browser profiles. The pages tell their state through data attributes on the root element, which
 * the printing waits for: "painting", then "ready" or "failed". The last two tests use withBrowser
 * directly, to see what becomes of a browser and its folders.
 */
import { spawnSync } from "node:child_process";
import { mkdtemp, readdir } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { findChromium } from "../../scripts/chromium.mjs";
import { withBrowser } from "../browser/withBrowser";
import { temporaryFolder } from "../serviceFixture";
import { printPages } from "./printPages";

/** The address of a page whose script paints. */
async function pageWith(script: string): Promise<string> {
  const page = `<!doctype html><style>@page { size: 6in 9in; margin: 0 }</style><body><script>
    const { dataset } = document.documentElement;
    const paint = (text) => {
      document.body.insertAdjacentHTML("beforeend", "<p style='break-after: page'>" + text);
    };
    ${script}</script>`;
  const server = createServer((_request, response) => response.end(page));
  onTestFinished(() => void server.close());
  await new Promise<void>((ready) => server.listen(0, "127.0.0.1", ready));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/**
 * Latin-1 gives one character for each byte, so the plain parts of the PDF can be searched as
 * text.
 */
const print = async (script: string) =>
  (await printPages(findChromium() ?? "", await pageWith(script))).toString("latin1");

test("prints a page when it is painted, in its own size", async () => {
  // The second sheet comes 300 milliseconds late, so a print that didn't wait for "ready" would
  // lack it.
  const pdf = await print(`
    dataset.print = "painting";
    paint("one");
    setTimeout(() => { paint("two"); dataset.print = "ready"; }, 300);`);
  // The word boundary keeps "/Type /Pages", the node above the pages, out of the count. Below, 6
  // by 9 inches at 72 points each make 432 by 648.
  expect(pdf.match(/\/Type \/Page\b/g)).toHaveLength(2);
  expect(pdf).toContain("[0 0 432 648]");
});

test("gives the reason when the pages can't be painted", async () => {
  const printing = print(`dataset.printError = "No manuscript"; dataset.print = "failed";`);
  await expect(printing).rejects.toThrow("No manuscript");
});

test("a browser that crashes is a failure, also for who asks later", async () => {
  const printing = withBrowser(findChromium() ?? "", async ({ browser }) => {
    // The crash may fail its own command, which is ignored here; the command after it must reject
    // rather than wait for ever.
    await browser.send("Browser.crash").catch(() => {});
    await browser.send("Browser.getVersion");
  });
  await expect(printing).rejects.toThrow("The browser has ended");
});

test("a browser takes away the profiles of services that were killed, and no others", async () => {
  const folder = await temporaryFolder();
  vi.stubEnv("TMPDIR", folder);
  onTestFinished(() => void vi.unstubAllEnvs());
  // spawnSync returns when the process has ended, so its pid stands for a killed service, while
  // the parent of this process is still running.
  const { pid: ended } = spawnSync(process.execPath, ["--version"]);
  const [, running] = await Promise.all(
    [ended, process.ppid].map((pid) => mkdtemp(join(folder, `quillet-print-${pid}-`))),
  );
  await withBrowser(findChromium() ?? "", ({ browser }) => browser.send("Browser.getVersion"));
  const left = (await readdir(folder)).filter((name) => name.startsWith("quillet-print-"));
  // The browser's own profile must be gone as well: any other folder with this prefix would break
  // the comparison.
  expect(left.map((name) => join(folder, name))).toEqual([running]);
});
