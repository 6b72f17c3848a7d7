import { resolve } from "node:path";
import { getDocxPathFromArgs, getQuilldeskUrlFromArgs, isQuilldeskUrl } from "./commandLine";
import { bringWindowToFront, mainWindow, pushToPage } from "./mainWindow";

// What the author asks to open from outside: a DOCX, or a link to a book.

let pendingOpenWithPath: string | null = null;
let pendingQuilldeskUrl: string | null = null;

/** Keeps what the shell was started with until the window can show it. */
export function takeStartUpRequests(args: readonly string[], workingDirectory: string): void {
  const { path, link } = readRequests(args, workingDirectory);
  pendingOpenWithPath = path;
  // A link can have come by an event before the shell was ready.
  pendingQuilldeskUrl = link ?? pendingQuilldeskUrl;
}

export function pushPendingRequests(): void {
  push(pendingOpenWithPath, pendingQuilldeskUrl);
  pendingOpenWithPath = null;
  pendingQuilldeskUrl = null;
}

/** The program was started once more: its window comes to the front and gets what was asked for. */
export function takeSecondInstance(args: readonly string[], workingDirectory: string): void {
  if (!mainWindow) return;
  bringWindowToFront();
  const { path, link } = readRequests(args, workingDirectory);
  push(path, link);
}

/** The system hands over a link that was opened elsewhere. */
export function takeOpenedUrl(link: string): void {
  if (!isQuilldeskUrl(link)) return;
  if (mainWindow) {
    bringWindowToFront();
    push(null, link);
  } else {
    pendingQuilldeskUrl = link;
  }
}

function readRequests(args: readonly string[], workingDirectory: string) {
  const path = getDocxPathFromArgs(args);
  return { path: path && resolve(workingDirectory, path), link: getQuilldeskUrlFromArgs(args) };
}

function push(path: string | null, link: string | null): void {
  if (path !== null) pushToPage("openWithFile", path);
  if (link !== null) pushToPage("quilldeskUrl", link);
}
