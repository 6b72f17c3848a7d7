/*
 * Answers the shell's questions for files, folders and decisions. A file question goes to the
 * system's dialog first and to the window when that yields null or undefined; the window's
 * questions wait in `openQuestions` until an answer with their number arrives. A message is drawn
 * in the window, or in a browser of its own when the page does not answer. Only one message waits
 * at a time, while file questions can wait side by side.
 */
import { homedir } from "node:os";
import { basename, dirname, isAbsolute } from "node:path";
import type {
  MessageBoxOptions,
  MessageBoxReturnValue,
  OpenDialogOptions,
  OpenDialogReturnValue,
  SaveDialogOptions,
  SaveDialogReturnValue,
} from "electron";
import { askInOwnWindow } from "./askInOwnWindow";
import type { BrowserWindow } from "./BrowserWindow";
import { listFolder, readChoice } from "./browseFolders";
import { requestHandlers } from "./requestHandlers";
import { askWithSystemDialog } from "./systemDialog";
import type { FileQuestion, Message } from "./windowMessages";

export const dialog = {
  async showOpenDialog(
    window: BrowserWindow,
    { title = "Open", buttonLabel, defaultPath, filters, properties }: OpenDialogOptions,
  ): Promise<OpenDialogReturnValue> {
    const kind = properties?.includes("openDirectory") ? "folder" : "open";
    const path = await ask(window, {
      kind,
      title,
      buttonLabel: buttonLabel ?? "Open",
      ...startAt(defaultPath),
      extensions: filters?.flatMap(({ extensions }) => extensions) ?? ["*"],
    });
    return { canceled: path === null, filePaths: path === null ? [] : [path] };
  },

  async showSaveDialog(
    window: BrowserWindow,
    { title = "Save", buttonLabel, defaultPath, filters }: SaveDialogOptions,
  ): Promise<SaveDialogReturnValue> {
    const path = await ask(window, {
      kind: "save",
      title,
      buttonLabel: buttonLabel ?? "Save",
      ...startAt(defaultPath),
      extensions: filters?.flatMap(({ extensions }) => extensions) ?? ["*"],
    });
    return { canceled: path === null, filePath: path ?? "" };
  },

  async showMessageBox(
    window: BrowserWindow,
    {
      message,
      detail = "",
      buttons = ["OK"],
      defaultId = 0,
      cancelId = 0,
      signal,
    }: MessageBoxOptions,
  ): Promise<MessageBoxReturnValue> {
    const question: Message = { message, detail, buttons, defaultId, cancelId };
    // Settles the message before this one. If that was answered already, the call has no effect,
    // since a promise settles only once.
    cancelMessage();
    const response = await new Promise<number>((resolve) => {
      cancelMessage = () => resolve(cancelId);
      // An abort counts as cancelling; whatever `decide` returns afterwards is ignored.
      signal?.addEventListener("abort", cancelMessage);
      decide(window, question, signal).then(resolve);
    });
    return { response, checkboxChecked: false };
  },
};

async function decide(window: BrowserWindow, question: Message, signal?: AbortSignal) {
  // Nothing can be drawn over a page that stands still.
  if (!(await window.isAnswering())) return askInOwnWindow(question, signal);
  // The check above can take up to a second, and an abort in that time must keep the message from
  // being drawn.
  if (signal?.aborted) return question.cancelId;
  return new Promise<number>((resolve) => {
    // This replaces the handler of the message before, so a decision reaches the latest one.
    requestHandlers.set("frame:decide", resolve);
    window.pushToFrame("frame:message", question);
  });
}

/** The window shows one message at a time: who asked for the one before must not wait for ever. */
let cancelMessage = () => {};

/** Of the last file, where the next question starts that names no folder. */
let lastFolder = homedir();

async function ask(window: BrowserWindow, question: FileQuestion): Promise<string | null> {
  // With `??`, an empty path from the system's dialog is an answer and does not open a second
  // question in the window; `||` below turns it into null.
  const path = (await askWithSystemDialog(question)) ?? (await askInWindow(window, question));
  // A chosen folder does not move the starting point, only the folder of a chosen file does.
  if (path && question.kind !== "folder") lastFolder = dirname(path);
  return path || null;
}

/**
 * "/home/me/Book.docx" gives the folder "/home/me" and the name "Book.docx"; "Book.docx" alone
 * keeps its name and starts in `lastFolder`.
 */
function startAt(defaultPath = ""): { folder: string; name: string } {
  return isAbsolute(defaultPath)
    ? { folder: dirname(defaultPath), name: basename(defaultPath) }
    : { folder: lastFolder, name: defaultPath };
}

interface OpenQuestion {
  question: FileQuestion;
  answer(path: string | null): void;
}

let nextId = 1;
const openQuestions = new Map<number, OpenQuestion>();

function askInWindow(window: BrowserWindow, question: FileQuestion): Promise<string | null> {
  return new Promise((resolve) => {
    const id = nextId++;
    const answer = (path: string | null) => {
      // Once the entry is gone, a repeated answer or a late "frame:browse" with this number finds
      // nothing and gets undefined.
      openQuestions.delete(id);
      resolve(path);
    };
    openQuestions.set(id, { question, answer });
    window.pushToFrame("frame:ask", id, question, listStart(question));
  });
}

/** A folder that is gone by now is replaced by the home folder. */
function listStart(question: FileQuestion) {
  try {
    return listFolder(question.folder, question);
  } catch {
    return listFolder(homedir(), question);
  }
}

requestHandlers.set("frame:browse", (id: number, folder: string, text: string) => {
  const question = openQuestions.get(id)?.question;
  return question && readChoice(folder, text, question);
});
requestHandlers.set("frame:answer", (id: number, path: string | null) =>
  openQuestions.get(id)?.answer(path),
);
