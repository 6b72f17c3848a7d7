import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { type CommandLine, takeInstanceLock } from "./instanceLock";

test("the first start gets the lock, also after a crash, and the command lines of the later ones", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quillet-lock-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const commandLine = (name: string) => ({ args: [name], workingDirectory: "/" });
  const heard: CommandLine[] = [];
  const start = (name: string) =>
    takeInstanceLock(folder, commandLine(name), (given) => heard.push(given));

  // What a killed program leaves behind.
  if (process.platform !== "win32") writeFileSync(join(folder, "instance"), "");
  const lock = await start("first");
  expect(await Promise.all([start("second"), start("third")])).toEqual([null, null]);
  expect(heard).toHaveLength(2);
  expect(heard).toEqual(expect.arrayContaining([commandLine("second"), commandLine("third")]));

  lock?.close();
  const next = await start("next");
  expect(next).not.toBeNull();
  next?.close();
});
