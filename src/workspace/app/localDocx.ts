import { fetchBook } from "../../screens/bookshelf/fetchBook";
import { failureText } from "../../screens/failureText";
import type { OpenedFile } from "../../services/desktopBridge";
import { makeDocxFile } from "../../services/docxFile";
import { createBook, getBooks } from "../../services/endpoints/books";
import { describeFile, findBookOfFile } from "../knownFiles";
import type { AppStore } from "./AppStore";
import { normalizeArrayBuffer } from "./normalizeArrayBuffer";
import { handleBookSelected, showBookshelf } from "./openBook";

/** The system has asked the shell to open a DOCX. It waits for a session if there is none. */
export function openPath(app: AppStore, path: string): void {
  if (!app.state.user || app.state.screen === "loading") app.set({ openWithPending: path });
  else void handleOpenWithPath(app, path);
}

export const handleOpenWithPath = (app: AppStore, path: string) => {
  showBookshelf(app);
  return uploadLocalDocx(app, "[open-with]", async () =>
    window.DesktopBridge?.readFilePath?.(path),
  );
};

/** File > Open: the author chooses a DOCX, which becomes a new book. */
export async function handleOpenFileFromMenu(app: AppStore): Promise<void> {
  const { openFile } = window.DesktopBridge ?? {};
  const isSameSession = app.rememberSession();
  if (!openFile || !isSameSession()) return;
  const choice = openFile();
  // What can't be read is told on the bookshelf, as what can't be uploaded is.
  const isCancelled = await choice.then(
    (file) => !file,
    () => false,
  );
  if (isCancelled || !isSameSession()) return;
  showBookshelf(app);
  await uploadLocalDocx(app, "[file-open]", () => choice);
}

async function uploadLocalDocx(
  app: AppStore,
  tag: string,
  read: () => Promise<OpenedFile | null | undefined>,
): Promise<void> {
  const isSameSession = app.rememberSession();
  app.set({ openWithUploading: true, openWithError: undefined });
  try {
    await handleLocalDocxResult(app, await read());
  } catch (error) {
    console.error(`${tag} Upload failed:`, error);
    const openWithError = failureText(error, "Failed to upload the file. Please try again.");
    if (isSameSession()) app.set({ openWithError });
  }
  if (isSameSession()) app.set({ openWithUploading: false });
}

/** Opens the book that the file holds, else makes a new one of it. */
async function handleLocalDocxResult(
  app: AppStore,
  file: OpenedFile | null | undefined,
): Promise<void> {
  if (!file) throw new Error("Could not read file.");
  const bytes = normalizeArrayBuffer(file.buffer);
  const fileName = file.name || "manuscript.docx";
  const docx = makeDocxFile(bytes, fileName);
  const { token, user } = app.state;
  const isSameSession = app.rememberSession();
  const books = await getBooks(token, user?.email, true);
  const known = findBookOfFile(books, await describeFile(fileName, bytes));
  if (known) {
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
