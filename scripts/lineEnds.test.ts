/*
 * Checks that the project's `.gitattributes` keeps LF line ends when a text is added and checked
 * out under `core.autocrlf=true`, which by itself would write CRLF.
 */
import { execFileSync, spawnSync } from "node:child_process";
import { copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";

const hasGit = spawnSync("git", ["--version"]).status === 0;

test.skipIf(!hasGit)("texts keep their line ends where git is set up for Windows", () => {
  const folder = mkdtempSync(join(tmpdir(), "quillet-checkout-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const git = (...args: string[]) =>
    execFileSync("git", ["-C", folder, "-c", "core.autocrlf=true", ...args], { stdio: "ignore" });
  const story = join(folder, "story.md");

  git("init");
  copyFileSync(".gitattributes", join(folder, ".gitattributes"));
  writeFileSync(story, "One.\n\nTwo.\n");
  git("add", ".");
  // While the file is still there unchanged, git has no need to write it, and the comparison would
  // prove nothing.
  rmSync(story);
  git("checkout", "story.md");
  expect(readFileSync(story, "utf8")).toBe("One.\n\nTwo.\n");
});
