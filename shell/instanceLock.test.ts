/*
 * Starts the lock several times within one process on a fresh temporary folder. The first start
 * wins, two simultaneous ones hand over their command lines and get null, and once the winner
 * closes, another start can win.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { instanceAddress } from "../scripts/handOver.mjs";
import { type CommandLine, takeInstanceLock } from "./instanceLock";

// Sixty "é" take 120 bytes in UTF-8, more than the path of a Unix socket may have.
test.each([
  ["", ""],
  [" in a folder with a long path", "é".repeat(60)],
])(
  "the first start%s gets the lock, also after a crash, and the command lines of the later ones",
  async (_where, name) => {
    const home = mkdtempSync(join(tmpdir(), "quillet-lock-"));
    onTestFinished(() => rmSync(home, { recursive: true }));
    const folder = join(home, name);
    const commandLine = (name: string) => ({ args: [name], workingDirectory: "/" });
    const heard: CommandLine[] = [];
    const start = (name: string) =>
      takeInstanceLock(folder, commandLine(name), (given) => heard.push(given));

    // What a killed program leaves behind.
    if (process.platform !== "win32") writeFileSync(instanceAddress(folder), "");
    const lock = await start("first");
    expect(await Promise.all([start("second"), start("third")])).toEqual([null, null]);
    expect(heard).toHaveLength(2);
    // The two starts run at once, so either command line may arrive first.
    expect(heard).toEqual(expect.arrayContaining([commandLine("second"), commandLine("third")]));

    lock?.close();
    const next = await start("next");
    expect(next).not.toBeNull();
    next?.close();
  },
);
