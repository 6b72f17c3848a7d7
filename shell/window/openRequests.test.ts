import { beforeEach, expect, test } from "vitest";
import { setMainWindow } from "./mainWindow";
import {
  pushPendingRequests,
  takeOpenedUrl,
  takeSecondInstance,
  takeStartUpRequests,
} from "./openRequests";

let pushed: string[];
const openWindow = () =>
  setMainWindow({
    isMinimized: () => false,
    focus: () => pushed.push("(to the front)"),
    webContents: { send: (_channel: string, value: string) => pushed.push(value) },
  } as never);

beforeEach(() => {
  pushed = [];
  openWindow();
  pushPendingRequests();
  pushed = [];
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
  ["nothing else", ["--quilldesk://book/1", "notes.txt", "https://a.example/"], []],
])("%s is opened, from the first start and from a second one", (_what, args, opened) => {
  takeStartUpRequests(["quillet", ...args], "/books");
  pushPendingRequests();
  pushPendingRequests();
  expect(pushed).toEqual(opened);

  pushed = [];
  takeSecondInstance(["quillet", "--switch-of-the-browser", ...args], "/books");
  expect(pushed).toEqual(["(to the front)", ...opened]);
});

test("a link that arrives before the window waits for it; a second start without a window is dropped", () => {
  setMainWindow(null);
  takeOpenedUrl("quilldesk://book/1");
  takeOpenedUrl("https://a.example/");
  takeStartUpRequests(["quillet"], "/books");
  takeSecondInstance(["quillet", "a.docx"], "/books");

  openWindow();
  pushPendingRequests();
  takeOpenedUrl("quilldesk://book/2");
  expect(pushed).toEqual(["quilldesk://book/1", "(to the front)", "quilldesk://book/2"]);
});
