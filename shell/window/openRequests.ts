import { resolve } from "node:path";
import { getDocxPathFromArgs, getQuilldeskUrlFromArgs, isQuilldeskUrl } from "./commandLine";
import { bringWindowToFront, mainWindow, pushToPage } from "./mainWindow";

// What the author asks to open from outside: a DOCX, or a link to a book.

let pendingOpenWithPath: string | null = null;
let pendingQuilldeskUrl: string | null = null;

/** What the author has started the program with, or started it once more with while it runs. */
export function takeCommandLine(args: readonly string[], workingDirectory: string): void {
  const path = getDocxPathFromArgs(args);
  open(path && resolve(workingDirectory, path), getQuilldeskUrlFromArgs(args));
}

/** The system hands over a link that was opened elsewhere. */
export function takeOpenedUrl(link: string): void {
  if (isQuilldeskUrl(link)) open(null, link);
}

/** To be called when the window can show what it is asked for. */
export function pushPendingRequests(): void {
  push(pendingOpenWithPath, pendingQuilldeskUrl);
  pendingOpenWithPath = null;
  pendingQuilldeskUrl = null;
}

/** The window comes to the front for it. Without one, the newest of each kind waits for the next. */
function open(path: string | null, link: string | null): void {
  if (mainWindow) {
    bringWindowToFront();
    push(path, link);
  } else {
    pendingOpenWithPath = path ?? pendingOpenWithPath;
    pendingQuilldeskUrl = link ?? pendingQuilldeskUrl;
  }
}

function push(path: string | null, link: string | null): void {
  if (path !== null) pushToPage("openWithFile", path);
  if (link !== null) pushToPage("quilldeskUrl", link);
}
