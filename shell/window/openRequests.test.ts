/*
 * Follows requests from the command line and from opened links to the page, before and after a
 * window exists. The fake window writes what it is sent and each time it gets the focus into one
 * list, so the order is checked as well. Waiting requests live in the module under test and
 * outlast a test, so each test pushes them out before it ends.
 */
import { beforeEach, expect, test } from "vitest";
import { setMainWindow } from "./mainWindow";
import { pushPendingRequests, takeCommandLine, takeOpenedUrl } from "./openRequests";

let pushed: string[];
const openWindow = () =>
  setMainWindow({
    isMinimized: () => false,
    focus: () => pushed.push("(to the front)"),
    webContents: { send: (_channel: string, value: string) => pushed.push(value) },
  } as never);

beforeEach(() => {
  pushed = [];
  setMainWindow(null);
});

test.each([
  [
    "a path and a link, in this order",
    ["quilldesk://book/1", "a.docx"],
    ["/books/a.docx", "quilldesk://book/1"],
  ],
  ["only the first path", ["a.docx", "b.docx"], ["/books/a.docx"]],
  ["a whole path with its ending in capitals", ["--x.docx", "/home/A.DOCX"], ["/home/A.DOCX"]],
  ["a link with its scheme in capitals", ["QuillDesk://Book/1"], ["QuillDesk://Book/1"]],
  [
    "nothing else",
    ["--quilldesk://book/1", "notes.txt", "https://a.example/", "quilldesk:x/../../a.docx"],
    [],
  ],
])("%s is opened, from the first start and from a second one", (_what, args, opened) => {
  takeCommandLine(["quillet", ...args], "/books");
  openWindow();
  pushPendingRequests();
  // The second push must add nothing, since the first has emptied what was waiting.
  pushPendingRequests();
  expect(pushed).toEqual(opened);

  pushed = [];
  takeCommandLine(["quillet", "--switch-of-the-browser", ...args], "/books");
  // With a window there, a second start brings it to the front even when no argument can be
  // opened.
  expect(pushed).toEqual(["(to the front)", ...opened]);
});

test("what is asked for before the window is there waits for it", () => {
  takeCommandLine(["quillet", "a.docx"], "/books");
  takeOpenedUrl("quilldesk://book/1");
  takeOpenedUrl("https://a.example/");
  // Replaces a.docx but brings no link, so the one to book 1 goes on waiting.
  takeCommandLine(["quillet", "b.docx"], "/books");

  openWindow();
  pushPendingRequests();
  takeOpenedUrl("quilldesk://book/2");
  expect(pushed).toEqual([
    "/books/b.docx",
    "quilldesk://book/1",
    "(to the front)",
    "quilldesk://book/2",
  ]);
});
