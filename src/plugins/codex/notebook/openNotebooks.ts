import { Listeners } from "../../../model/Listeners";
import { CodexNotebook, type CodexUser } from "./CodexNotebook";

/** By author and book. They live as long as the page, since an answer can come after its panel has gone. */
const notebooks = new Map<string, CodexNotebook>();

/** Always the same one for an author's book: two would overwrite each other on the service. */
export function getNotebook(bookId: string, user: CodexUser | null): CodexNotebook {
  if (!bookId || !user) return new CodexNotebook(bookId, null);
  if (notebooks.size === 0) window.addEventListener("beforeunload", holdWindow);
  const key = `${user.userEmail ?? user.token}\n${bookId}`;
  const notebook = notebooks.get(key) ?? new CodexNotebook(bookId, user);
  notebooks.set(key, notebook);
  return notebook;
}

const closing = new Listeners();

/** For what is still being written when the window closes. Gives back the function that ends this. */
export const finishBeforeClosing = closing.add;

/** The window stays until the service has all notes, or the shell or the author loses patience. */
function holdWindow(event: BeforeUnloadEvent) {
  closing.tell();
  for (const notebook of notebooks.values()) {
    if (!notebook.isOnItsWay) continue;
    notebook.flush();
    event.preventDefault();
  }
}
