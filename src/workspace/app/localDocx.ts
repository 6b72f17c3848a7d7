import { fetchBook } from "../../screens/bookshelf/fetchBook";
import { namedFailureText } from "../../screens/failureText";
import type { OpenedFile } from "../../services/desktopBridge";
import { makeDocxFile } from "../../services/docxFile";
import { createBook, getBooks } from "../../services/endpoints/books";
import { describeFile, findBookOfFile } from "../knownFiles";
import type { AppStore } from "./AppStore";
import { normalizeArrayBuffer } from "./normalizeArrayBuffer";
import { handleBookSelected } from "./openBook";

/** The system has asked the shell to open a DOCX. It waits for a session if there is none. */
export function openPath(app: AppStore, path: string): void {
  if (!app.state.user || app.state.screen === "loading") app.set({ openWithPending: path });
  else void handleOpenWithPath(app, path);
}

export const handleOpenWithPath = (app: AppStore, path: string) =>
  openLocalDocx(app, "[open-with]", async () => {
    const file = await window.DesktopBridge?.readFilePath?.(path);
    return file ?? { name: path.split(/[\\/]/).at(-1) ?? "" };
  });

/** File > Open: the author chooses a DOCX, which becomes a new book. */
export async function handleOpenFileFromMenu(app: AppStore): Promise<void> {
  const { openFile } = window.DesktopBridge ?? {};
  if (openFile && app.state.token) await openLocalDocx(app, "[file-open]", openFile);
}

/** Until the book is there, the one that was open stays so. Without a file there is nothing to do. */
async function openLocalDocx(
  app: AppStore,
  tag: string,
  read: () => Promise<Partial<OpenedFile> | null>,
): Promise<void> {
  const isSameSession = app.rememberSession();
  app.set({ openWithError: undefined });
  let name = "";
  try {
    const file = await read();
    if (!file || !isSameSession()) return;
    name = file.name ?? "";
    app.set({ openWithUploading: true });
    await handleLocalDocxResult(app, file);
  } catch (error) {
    console.error(`${tag} Upload failed:`, error);
    const fallback = "Failed to upload the file. Please try again.";
    if (isSameSession()) app.set({ openWithError: namedFailureText(name, error, fallback) });
  }
  if (isSameSession()) app.set({ openWithUploading: false });
}

/** Opens the book that the file holds, else makes a new one of it. */
async function handleLocalDocxResult(app: AppStore, file: Partial<OpenedFile>): Promise<void> {
  if (!file.buffer) throw new Error("Could not read file.");
  const bytes = normalizeArrayBuffer(file.buffer);
  const fileName = file.name || "manuscript.docx";
  const docx = makeDocxFile(bytes, fileName);
  const { token, user } = app.state;
  const isSameSession = app.rememberSession();
  const books = await getBooks(token, user?.email, true);
  const known = findBookOfFile(books, await describeFile(fileName, bytes));
  if (known) {
    // Fetched again, the open book would lack what the author has just typed.
    if (known.id === app.state.selectedBook?.id) return;
    const fetched = await fetchBook(known.id, token, user?.email ?? "");
    if (isSameSession()) await handleBookSelected(app, fetched.book, fetched.bytes);
    return;
  }
  const record = {
    id: "",
    title: titleOf(fileName),
    fileName,
    pageCount: 1,
    chapterCount: null,
    wordCount: null,
    analysisOptions: null,
    createdAt: Date.now(),
  };
  const book = await createBook(record, docx, token, user?.email);
  if (isSameSession())
    await handleBookSelected(app, { ...book, file: docx, isHydrated: true }, bytes);
}

const titleOf = (fileName: string) =>
  fileName
    .replace(/\.docx$/i, "")
    .replace(/[_-]+/g, " ")
    .trim() || "Untitled manuscript";
