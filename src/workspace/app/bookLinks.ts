import { fetchBook } from "../../screens/bookshelf/fetchBook";
import { failureText } from "../../screens/failureText";
import type { AppStore } from "./AppStore";
import { handleBookSelected } from "./openBook";

const BOOK_LINK = /^quilldesk:\/\/book\/([^/?#]+)/i;

/** Follows a link that the system has handed to the shell. */
export function handleQuilldeskUrl(app: AppStore, link: string): void {
  const encodedId = BOOK_LINK.exec(link)?.[1];
  if (!encodedId) {
    console.warn("[quilldesk] ignoring URL with unexpected shape:", link);
    writeLog(`[quilldesk] bad URL shape: ${link}`);
    return;
  }
  const bookId = decodeURIComponent(encodedId);
  console.log("[quilldesk] deep-link → opening book", bookId);
  writeLog(`[quilldesk] deep-link → book ${bookId}`);
  openLinkedBook(app, bookId);
}

/** In a plain browser the page's own address names the book. It is taken out, so that it opens once. */
export function takeBookFromAddress(app: AppStore): void {
  const bookId = new URLSearchParams(window.location.search).get("book");
  if (!bookId) return;
  window.history.replaceState(window.history.state, "", window.location.pathname);
  openLinkedBook(app, bookId);
}

function openLinkedBook(app: AppStore, bookId: string): void {
  const { user, screen } = app.state;
  if (!user || screen === "loading" || screen === "login")
    app.set({ pendingDeepLinkBookId: bookId });
  else void handleDeepLinkBook(app, bookId);
}

export async function handleDeepLinkBook(app: AppStore, bookId: string): Promise<void> {
  const { token, user, screen, selectedBook } = app.state;
  // Fetched again, it would lack what the author types until it is there.
  if (screen === "editor" && selectedBook?.id === bookId) return;
  const isSameSession = app.rememberSession();
  app.set({ deepLinkOpening: true, deepLinkError: undefined });
  try {
    const { book, bytes } = await fetchBook(bookId, token, user?.email ?? "");
    if (isSameSession()) await handleBookSelected(app, book, bytes);
  } catch (error) {
    console.error("[quilldesk] Failed to open book from deep-link:", error);
    writeLog(`[quilldesk] open failed for ${bookId}: ${failureText(error, String(error))}`);
    const fallback = "Failed to open the requested book from the deep link.";
    if (isSameSession()) app.set({ deepLinkError: failureText(error, fallback) });
  }
  if (isSameSession()) app.set({ deepLinkOpening: false });
}

/** Links come from outside: nothing in them may begin a line of its own. */
function writeLog(line: string): void {
  const plain = line.replace(/[\p{Cc}\u2028\u2029]/gu, " ");
  window.DesktopBridge?.writeLog?.(plain).catch(() => {});
}
