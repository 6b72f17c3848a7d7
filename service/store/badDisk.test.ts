import { mkdirSync, writeFileSync } from "node:fs";
import { readdir } from "node:fs/promises";
import { join } from "node:path";
import { afterEach, expect, test, vi } from "vitest";
import {
  askAs,
  draft,
  manuscript,
  runService,
  signIn,
  temporaryFolder,
  textIn,
} from "../serviceFixture";

const disk = vi.hoisted(() => ({ isFull: false, holdsFolders: false }));
vi.mock("node:fs/promises", async (importOriginal) => {
  const fs = await importOriginal<typeof import("node:fs/promises")>();
  const failure = (code: string) => Object.assign(new Error(code), { code });
  return {
    ...fs,
    writeFile: async (...[file, data]: Parameters<typeof fs.writeFile>) => {
      await fs.writeFile(file, disk.isFull ? "half" : data);
      if (disk.isFull) throw failure("ENOSPC");
    },
    rename: async (from: string, to: string) => {
      if (disk.holdsFolders && (await fs.stat(from)).isDirectory()) throw failure("EPERM");
      return fs.rename(from, to);
    },
  };
});

afterEach(() => {
  disk.isFull = false;
  disk.holdsFolders = false;
});

test("a full disk takes nothing new, keeps no halves, and the author still signs in and reads", async () => {
  const folder = await temporaryFolder();
  const url = await runService(folder);
  const first = await askAs(url);
  const { id } = await (
    await first("POST /api/books", await manuscript("one", { title: "Sea" }))
  ).json();
  const files = () => readdir(folder, { recursive: true });
  const before = await files();

  disk.isFull = true;
  vi.spyOn(console, "error").mockReturnValue();
  const ask = await askAs(url);
  const saved = await ask(`PUT /api/books/${id}/draft`, await draft("two"));
  expect([saved.status, (await saved.json()).message]).toEqual([
    507,
    "There is no room left on the disk.",
  ]);
  expect(await textIn(ask(`GET /api/books/${id}/docx`))).toBe("one");
  const [author = ""] = await readdir(join(folder, "authors"));
  writeFileSync(join(folder, "authors", author, "books", id, "book.json"), "{");
  expect(await (await ask("GET /api/books")).json()).toHaveLength(2);
  expect(await files()).toEqual(before);
});

test("a text is published also where the activity can't be told", async () => {
  const folder = await temporaryFolder();
  const ask = await askAs(await runService(folder));
  const [book] = await (await ask("GET /api/books")).json();
  const [author = ""] = await readdir(join(folder, "authors"));
  mkdirSync(join(folder, "authors", author, "activity.json.tmp")); // in the way of the new file
  vi.spyOn(console, "error").mockReturnValue();
  expect((await ask(`POST /api/books/${book.id}/publish`, {})).status).toBe(200);
});

test("an author whose profile is damaged on a full disk finds the books when there is room again", async () => {
  const folder = await temporaryFolder();
  const readBooks = async () =>
    (await (await askAs(await runService(folder)))("GET /api/books")).json();
  const books = await readBooks();
  const [author = ""] = await readdir(join(folder, "authors"));
  writeFileSync(join(folder, "authors", author, "profile.json"), "{");
  vi.spyOn(console, "error").mockReturnValue();
  disk.isFull = true;
  await signIn(await runService(folder));
  disk.isFull = false;
  expect(await readBooks()).toEqual(books);
});

test("a virus scanner that holds a new folder for a moment stops neither the first book nor its removal", async () => {
  const folder = await temporaryFolder();
  const url = await runService(folder);
  const holdFolders = () => {
    disk.holdsFolders = true;
    setTimeout(() => {
      disk.holdsFolders = false;
    }, 500);
  };
  holdFolders();
  const ask = await askAs(url);
  const [book] = await (await ask("GET /api/books")).json();
  holdFolders();
  expect((await ask(`DELETE /api/books/${book.id}`)).status).toBe(200);
  const [author = ""] = await readdir(join(folder, "authors"));
  expect(await readdir(join(folder, "authors", author, "books"))).toEqual([]);
});
