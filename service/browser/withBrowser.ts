import { spawn } from "node:child_process";
import { mkdtemp, readdir, rm } from "node:fs/promises";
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
  await removeAbandonedProfiles();
  const profile = await mkdtemp(join(tmpdir(), `quillet-print-${process.pid}-`));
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
    await removeProfile(profile);
  }
}

const removeProfile = (folder: string) =>
  rm(folder, { recursive: true, force: true, maxRetries: 5 });

/** Those of services that were killed while they lent a browser. */
async function removeAbandonedProfiles() {
  for (const name of await readdir(tmpdir())) {
    const [, owner] = /^quillet-print-(\d+)-/.exec(name) ?? [];
    if (!owner || isRunning(Number(owner))) continue;
    // One that can't be removed, such as another user's, keeps nobody from printing.
    await removeProfile(join(tmpdir(), name)).catch(() => {});
  }
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0); // only asks
  } catch (error) {
    // Any other refusal comes from a process that is there.
    return !(error instanceof Error && "code" in error && error.code === "ESRCH");
  }
}
