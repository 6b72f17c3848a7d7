/*
 * Checks on a real temporary folder which entries `listFolder` shows, and in what order.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { listFolder } from "./browseFolders";

test("a folder is shown with what can be looked at, whatever else lies in it", () => {
  const folder = mkdtempSync(join(tmpdir(), "quillet-folder-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  mkdirSync(join(folder, "Drafts"));
  for (const name of ["Book 10.docx", "Book 9.DOCX", "cover.png", ".hidden.docx"])
    writeFileSync(join(folder, name), "");
  // A link to itself makes `statSync` fail; the listing must leave it out instead of throwing.
  symlinkSync("circle", join(folder, "circle"));

  const { entries } = listFolder(folder, {
    kind: "open",
    title: "",
    buttonLabel: "",
    folder,
    name: "",
    extensions: ["docx"],
  });
  // Folders come first, 9 sorts before 10, and ".DOCX" matches "docx".
  expect(entries.map(({ name }) => name)).toEqual(["Drafts", "Book 9.DOCX", "Book 10.docx"]);
});
