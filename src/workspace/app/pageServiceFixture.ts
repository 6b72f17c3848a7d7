/*
 * Replaces the global `fetch` with one that answers paths under `/api/` from a map of books in
 * memory. `servePage` first fills the map with a blank DOCX for each title, then installs the
 * stub. Uploads and drafts change the same map that the caller gets back, so a test can look there
 * for what was sent.
 */
import { vi } from "vitest";
import { createBlankDocx } from "../../services/blankDocx";
import { digestOf } from "../../services/digestOf";
import type { BookRecord } from "../../services/records/bookRecord";

interface StoredBook {
  record: BookRecord;
  docx: Blob;
}

/** For tests: a manuscript service inside the page. It keeps the books that it is sent. */
export async function servePage(...titles: string[]): Promise<Map<string, StoredBook>> {
  const books = new Map<string, StoredBook>();
  // The title serves as the id, so a second book with the same title replaces the first.
  const keep = async (title: string, docx: Blob) => {
    const fileName = docx instanceof File ? docx.name : `${title}.docx`;
    const knownFiles = [{ name: fileName, digest: await digestOf(docx) }];
    const record = { id: title, title, fileName, createdAt: Date.now(), knownFiles };
    books.set(record.id, { record, docx });
    return record;
  };
  for (const title of titles) await keep(title, new Blob([await createBlankDocx()]));

  const answer = async (method: string, path: string, body: unknown): Promise<unknown> => {
    // "/api/books/My%20Book/docx" gives "My%20Book" and "docx". A path that doesn't match leaves
    // `part` undefined, which keeps it apart from the "" of a book's own path.
    const [, bookId = "", part] = path.match(/^\/api\/books\/([^/]+)\/?(.*)$/) ?? [];
    const book = books.get(decodeURIComponent(bookId));
    if (path === "/api/user/login-local") return { email: "ruth@example.org", token: "a token" };
    if (path === "/api/books" && method === "GET") return [...books.values()].map((b) => b.record);
    if (path === "/api/books" && body instanceof FormData) {
      const { title } = JSON.parse(String(body.get("bookData")));
      return keep(title, body.get("manuscript") as Blob);
    }
    if (book && part === "") return book.record;
    if (book && part === "docx") return book.docx;
    // Only the DOCX is replaced: the record keeps the digest of the first file. The answer is the
    // `{}` below.
    if (book && part === "draft" && body instanceof FormData) {
      book.docx = body.get("file") as Blob;
    }
    return path.startsWith("/api/goals") || path.startsWith("/api/activity") ? [] : {};
  };
  // Taken before the stub is in place, or requests to other paths would call the stub again
  // without end.
  const fetchElsewhere = window.fetch;
  vi.stubGlobal("fetch", async (input: RequestInfo | URL, init: RequestInit = {}) => {
    const { pathname } = new URL(String(input), window.location.href);
    if (!pathname.startsWith("/api/")) return fetchElsewhere(input, init);
    const content = await answer(init.method ?? "GET", pathname, init.body);
    return content instanceof Blob ? new Response(content) : Response.json(content);
  });
  return books;
}
