/*
 * Checks which manuscripts are refused, and how file names and sizes are turned into text.
 */
import { expect, test } from "vitest";
import {
  blankFileName,
  formatFileSize,
  getFileError,
  MAX_FILE_SIZE,
  makePickedFile,
  storedFileName,
  stripExtension,
} from "./manuscriptFile";

test("both ways to a new book refuse the same files", () => {
  // getFileError reads only size and name, so a plain object will do. makePickedFile needs real
  // bytes and throws, so pick wraps the call in a function for toThrow.
  const fileOf = (size: number, name = "novel.docx") => ({ size, name });
  const pick = (size: number, name: string) => () => makePickedFile(new Uint8Array(size), name);
  expect(getFileError(fileOf(MAX_FILE_SIZE, "A.DOCX"))).toBeNull();
  expect(pick(1, "A.DOCX")).not.toThrow();
  // A single byte too many still rounds to 50.0 MB, so both sizes in the message look alike.
  expect(getFileError(fileOf(MAX_FILE_SIZE + 1))).toBe(
    "File is too large (50.0 MB). Max upload size is 50.0 MB.",
  );
  expect(pick(MAX_FILE_SIZE + 1, "a.txt")).toThrow("(50.0 MB). Max upload size is 50 MB.");
  expect(getFileError(fileOf(0))).toBe("File is empty.");
  expect(pick(0, "a.docx")).toThrow("File is empty.");
  expect(getFileError(fileOf(1, "a.docx.pdf"))).toMatch("Unsupported file type");
  expect(pick(1, "a.PDF")).toThrow('Unsupported file type ".pdf".');
  // The system's dialog only lets DOCX files through.
  expect(makePickedFile("a", "novel").type).toMatch("wordprocessingml");
});

// Each character other than ASCII letters, digits, _ and - becomes an underscore. Only the stem is
// cut to 80 characters; the extension comes on top and keeps its case. The name ".docx" is all
// extension, which leaves the stem empty and gives "untitled".
test.each([
  ["My Novel. Vol 2.DOCX", "My_Novel__Vol_2.DOCX"],
  ["novel", "novel.docx"],
  [".docx", "untitled.docx"],
  ["Żółć-1.txt", "____-1.txt"],
  [`${"a".repeat(100)}.docx`, `${"a".repeat(80)}.docx`],
])("%s is stored as %s", (name, stored) => expect(storedFileName(name)).toBe(stored));

test("names and sizes as the dialogs show them", () => {
  expect(stripExtension("part.one.docx")).toBe("part.one");
  expect(blankFileName("What?!")).toBe("What__.docx");
  expect([1023, 1024, 1536, MAX_FILE_SIZE].map(formatFileSize)).toEqual([
    "1023 B",
    "1.0 KB",
    "1.5 KB",
    "50.0 MB",
  ]);
});
