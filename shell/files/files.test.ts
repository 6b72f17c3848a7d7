import {
  chmodSync,
  existsSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { BrowserWindow, MessageBoxOptions, SaveDialogOptions } from "electron";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appSettingsStore } from "../stores/appSettingsStore";
import { fixStorePaths } from "../stores/storePaths";
import { openDocxFile, readDocxByPath, saveDocxFile, saveDocxFileToPath } from "./docxFiles";
import { saveGenericFile } from "./exportFile";
import { writeLogLine } from "./logFile";

/** What the author answers to the next dialogs, and what these offered. */
const author = vi.hoisted(() => ({
  answers: [] as string[],
  asked: [] as SaveDialogOptions[],
  told: [] as string[],
  button: 0,
  answer: (options: SaveDialogOptions) => {
    author.asked.push(options);
    return author.answers.shift() ?? "";
  },
}));
vi.mock("electron", () => ({
  app: { getPath: (name: string) => join(folder, name) },
  dialog: {
    showOpenDialog: async (_window: unknown, options: SaveDialogOptions) => {
      const path = author.answer(options);
      return { canceled: !path, filePaths: path ? [path] : [] };
    },
    showSaveDialog: async (_window: unknown, options: SaveDialogOptions) => {
      const filePath = author.answer(options);
      return { canceled: !filePath, filePath };
    },
    showMessageBox: async (_window: unknown, { message }: MessageBoxOptions) => {
      author.told.push(message);
      return { response: author.button };
    },
  },
}));

/** `open` is the path of a file that another program has open, as it is on Windows. */
const disk = vi.hoisted(() => ({ full: false, open: "" }));
vi.mock("node:fs", async (importOriginal) => {
  const fs = await importOriginal<typeof import("node:fs")>();
  const refuse = (code: string) => {
    throw Object.assign(new Error(code), { code });
  };
  const renameSync: typeof fs.renameSync = (from, to) =>
    to === disk.open ? refuse("EPERM") : fs.renameSync(from, to);
  const writeFileSync: typeof fs.writeFileSync = (path, data, options) => {
    if (path === disk.open) refuse("EBUSY");
    fs.writeFileSync(path, disk.full ? "half" : data, options);
    if (disk.full) refuse("ENOSPC");
  };
  return { ...fs, renameSync, writeFileSync };
});

const window = {} as BrowserWindow;
const bytesOf = (text: string) => new TextEncoder().encode(text);
const textAt = (path: string) => readFileSync(path, "utf8");

let folder: string;
let books: string;
const backupsOf = (key: string) => readdirSync(join(folder, "data", "backups", key));

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "quillet-files-"));
  books = join(folder, "books");
  mkdirSync(books);
  mkdirSync(join(folder, "data"));
  fixStorePaths(join(folder, "data"));
  author.answers = [];
  author.asked = [];
  author.told = [];
  author.button = 0;
  disk.full = false;
  disk.open = "";
  vi.spyOn(console, "error").mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

test("a document is asked for its place once, and moves with a save-as", async () => {
  mkdirSync(join(folder, "documents"));
  const save = (text: string, saveAs = false) =>
    saveDocxFileToPath(window, bytesOf(text), "book/1", "Novel.docx", saveAs);
  const [first, second] = [join(books, "first.docx"), join(books, "second.docx")];

  expect(await save("cancelled")).toEqual({ saved: false, path: null });
  author.answers = [first];
  expect(await save("one")).toEqual({ saved: true, path: first });
  expect(await save("two")).toEqual({ saved: true, path: first });
  author.answers = [second];
  expect(await save("three", true)).toEqual({ saved: true, path: second });
  expect([first, second].map(textAt)).toEqual(["two", "three"]);

  // A folder that is gone, such as that of a memory stick, is not made again.
  rmSync(books, { recursive: true });
  expect(await save("four")).toEqual({ saved: false, path: null });
  expect(author.asked.map((dialog) => dialog.defaultPath)).toEqual([
    join(folder, "documents", "Novel.docx"),
    join(folder, "documents", "Novel.docx"),
    first,
    second,
  ]);
  expect(appSettingsStore.getSavePath("book/1")).toBe(second);
});

test("what another program has written since the last save is replaced only if the author agrees", async () => {
  const [path, elsewhere] = [join(books, "novel.docx"), join(books, "mine.docx")];
  const save = (text: string) =>
    saveDocxFileToPath(window, bytesOf(text), "book", "Novel.docx", false);
  author.answers = [path, elsewhere];
  await save("one");
  writeFileSync(path, "the editor's words");
  author.button = 1;
  expect(await save("two")).toEqual({ saved: true, path: elsewhere });
  expect([path, elsewhere].map(textAt)).toEqual(["the editor's words", "two"]);

  writeFileSync(elsewhere, "a mistake");
  author.button = 0;
  expect(await save("three")).toEqual({ saved: true, path: elsewhere });
  expect(textAt(elsewhere)).toBe("three");
  rmSync(elsewhere);
  expect(await save("four")).toEqual({ saved: true, path: elsewhere });
  expect(author.told).toEqual(
    ["novel", "mine"].map((name) => `“${name}.docx” was changed in another program.`),
  );
});

test("a disk that is full leaves the old manuscript, its backups and no half files", async () => {
  const path = join(books, "novel.docx");
  author.answers = [path];
  await saveDocxFileToPath(window, bytesOf("the old words"), "book", "", false);
  const backups = backupsOf("book");

  disk.full = true;
  const result = await saveDocxFileToPath(window, bytesOf("the new words"), "book", "", false);
  expect(result).toEqual({ saved: false, path: null });
  expect(author.told).toEqual(["“novel.docx” was not saved: the disk is full."]);
  expect(textAt(path)).toBe("the old words");
  expect(readdirSync(books)).toEqual(["novel.docx"]);
  expect(backupsOf("book")).toEqual(backups);
});

test("a manuscript that is open in another program is said to be", async () => {
  const path = join(books, "novel.docx");
  author.answers = [path, path, path];
  expect(await saveDocxFile(window, bytesOf("the old words"), "")).toBe(true);
  disk.open = path;
  expect(await saveDocxFile(window, bytesOf("the new words"), "")).toBe(false);
  expect(await saveGenericFile(window, bytesOf("%PDF"), "Novel.docx")).toBe(false);
  expect(author.told).toEqual(Array(2).fill("“novel.docx” is open in another program."));
  expect(textAt(path)).toBe("the old words");
  expect(readdirSync(books)).toEqual(["novel.docx"]);
});

test("a saved file keeps its link and its access rights", async () => {
  const target = join(books, "novel.docx");
  writeFileSync(target, "old");
  chmodSync(target, 0o604);
  symlinkSync("books/novel.docx", join(folder, "link.docx"));
  symlinkSync("books/later.docx", join(folder, "early.docx"));

  author.answers = [join(folder, "link.docx"), join(folder, "early.docx")];
  expect(await saveDocxFile(window, bytesOf("new"), "")).toBe(true);
  expect(await saveDocxFile(window, bytesOf("later"), "")).toBe(true);
  expect(textAt(target)).toBe("new");
  expect(statSync(target).mode & 0o777).toBe(0o604);
  expect(textAt(join(books, "later.docx"))).toBe("later");
  expect(lstatSync(join(folder, "early.docx")).isSymbolicLink()).toBe(true);
});

test("a name without an ending gets one, and replaces no file unasked", async () => {
  writeFileSync(join(books, "Draft 1.2.docx"), "precious");
  author.answers = [join(books, "Draft 1.2"), ""];
  expect(await saveDocxFile(window, bytesOf("new"), "Novel.docx")).toBe(false);
  expect(author.asked[1]?.defaultPath).toBe(join(books, "Draft 1.2.docx"));

  author.answers = [join(books, "Draft 1.3"), join(books, "Print")];
  expect(await saveDocxFile(window, bytesOf("new"), "Novel.docx")).toBe(true);
  expect(await saveGenericFile(window, bytesOf("%PDF"), "Novel.PDF")).toBe(true);
  expect(readdirSync(books).sort()).toEqual(["Draft 1.2.docx", "Draft 1.3.docx", "Print.pdf"]);
  expect(textAt(join(books, "Draft 1.2.docx"))).toBe("precious");
});

test.each([
  ["Novel.PDF", "PDF Documents", "pdf"],
  ["a.b/Novel.docx", "Word Documents", "docx"],
  ["Novel.epub", "Files", "epub"],
  ["a.b/Novel", "Files", "*"],
  ["Novel.", "Files", "*"],
  [".novel", "Files", "*"],
])("an export of %s is offered as %s", async (defaultName, name, extension) => {
  await saveGenericFile(window, bytesOf(""), defaultName);
  expect(author.asked[0]?.filters).toEqual([
    { name, extensions: [extension] },
    { name: "All Files", extensions: ["*"] },
  ]);
});

test("the last ten saves are kept, and other files beside them", async () => {
  vi.useFakeTimers({ toFake: ["Date"], now: Date.UTC(2027, 0, 1) });
  author.answers = [join(books, "novel.docx")];
  await saveDocxFileToPath(window, bytesOf("0"), "..", "", false);
  writeFileSync(join(folder, "data", "backups", "doc", "a note.docx"), "");
  for (let save = 1; save <= 11; save++) {
    vi.advanceTimersByTime(1);
    await saveDocxFileToPath(window, bytesOf(String(save)), "..", "", false);
  }
  expect(backupsOf("doc")).toEqual([
    "a note.docx",
    ...Array.from({ length: 10 }, (_, index) => {
      const ms = String(index + 2).padStart(3, "0");
      return `backup-2027-01-01T00-00-00-${ms}Z.docx`;
    }),
  ]);
});

test.each([
  ["book:1/a b", "book_1_a_b"],
  ["", "doc"],
  ["x".repeat(100), "x".repeat(80)],
])("the backups of the document %j lie in %s", async (key, name) => {
  author.answers = [join(books, "novel.docx")];
  await saveDocxFileToPath(window, bytesOf("words"), key, "", false);
  expect(backupsOf(name)).toHaveLength(1);
});

test("a file is opened with exactly its own bytes", async () => {
  const path = join(books, "Novel.docx");
  writeFileSync(path, "words");
  author.answers = [path, "", join(books, "missing.docx")];

  const opened = await openDocxFile(window);
  expect(opened).toEqual({ buffer: bytesOf("words"), name: "Novel.docx" });
  expect(opened?.buffer.buffer.byteLength).toBe(5);
  expect(await openDocxFile(window)).toBeNull();
  await expect(openDocxFile(window)).rejects.toThrow("ENOENT");
  expect(readDocxByPath(path)).toEqual(opened);
  expect(readDocxByPath(join(books, "missing.docx"))).toBeNull();
});

test("log lines go to the file of the day while logging is on", () => {
  vi.useFakeTimers({ toFake: ["Date"], now: new Date("2027-03-02T00:30:00+02:00") });
  const logs = join(folder, "logs");
  mkdirSync(logs);
  appSettingsStore.setLogsFolder(logs);
  writeLogLine("off");
  appSettingsStore.setLoggingEnabled(true);
  writeLogLine("one");
  writeLogLine("two");
  expect(readdirSync(logs).map((name) => [name, textAt(join(logs, name))])).toEqual([
    ["quilldesk-2027-03-01.log", "one\ntwo\n"],
  ]);

  rmSync(logs, { recursive: true });
  writeLogLine("lost");
  expect(existsSync(logs)).toBe(false);
});
