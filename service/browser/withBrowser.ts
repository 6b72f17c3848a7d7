import { spawn } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Readable, Writable } from "node:stream";
import { BrowserConnection } from "./BrowserConnection";
import { browserOptions } from "./browserOptions";

const PATIENCE_MS = 3000;

/** Lends `work` a browser without a window and with a profile of its own, and leaves nothing behind. */
export async function withBrowser<Result>(
  program: string,
  work: (connection: BrowserConnection) => Promise<Result>,
): Promise<Result> {
  const profile = await mkdtemp(join(tmpdir(), "quillet-print-"));
  const browser = spawn(
    program,
    [...browserOptions(profile), "--headless", "--disable-gpu", "--disable-extensions"],
    { stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"] },
  );
  // The connection tells of a browser that does not start.
  browser.on("error", () => {});
  const ended = new Promise((resolve) => browser.on("close", resolve));
  const [, , , toBrowser, fromBrowser] = browser.stdio;
  const connection = new BrowserConnection(toBrowser as Writable, fromBrowser as Readable);
  try {
    return await work(connection);
  } finally {
    connection.browser.send("Browser.close");
    const tooLong = setTimeout(() => browser.kill("SIGKILL"), PATIENCE_MS);
    await ended;
    clearTimeout(tooLong);
    await rm(profile, { recursive: true, force: true, maxRetries: 5 });
  }
}
