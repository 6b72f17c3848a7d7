/*
 * Tests `rebuild` together with `hashFolder` on a temporary folder: a build must run after each
 * kind of change, must not run again when nothing changed, and must not count as made when it
 * broke off.
 */
import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { hashFolder, rebuild } from "./rebuild.mjs";

test("what was made from the same files stays, and whatever else happened is built", async () => {
  const folder = mkdtempSync(join(tmpdir(), "quillet-build-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const [sources, result] = [join(folder, "sources"), join(folder, "result")];
  const page = join(sources, "parts", "page.ts");
  mkdirSync(join(sources, "parts"), { recursive: true });
  writeFileSync(page, "one");

  let breaksOff = false;
  // Tells whether the build was started, even if it then failed: `built` is set before the throw,
  // and the error is swallowed.
  const isBuilt = async (setting = "") => {
    let built = false;
    await rebuild(result, [setting, hashFolder(sources)], async () => {
      mkdirSync(result, { recursive: true });
      built = true;
      if (breaksOff) throw new Error("broken off");
    }).catch(() => {});
    return built;
  };
  // The order matters, as each step starts from the files that the one before left.
  const changes: [string, () => void][] = [
    ["the first time", () => {}],
    ["another text of the same length", () => writeFileSync(page, "two")],
    ["another name", () => renameSync(page, join(sources, "parts", "book.ts"))],
    ["a file less", () => rmSync(join(sources, "parts", "book.ts"))],
    ["no result", () => rmSync(result, { recursive: true })],
  ];
  for (const [what, change] of changes) {
    change();
    expect([what, await isBuilt(), await isBuilt()]).toEqual([what, true, false]);
  }
  breaksOff = true;
  // The broken build for "new" has already removed the record, so the former setting is built
  // again too, though its sources are unchanged.
  expect([await isBuilt("new"), await isBuilt()]).toEqual([true, true]);
});
