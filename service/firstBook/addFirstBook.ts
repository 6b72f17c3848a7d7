import { measureText } from "../books/measureText";
import { addBook } from "../books/newBook";
import type { Author } from "../store/Author";
import { writeToDisk } from "../store/writeWhole";
import { makeFirstBook } from "./makeFirstBook";

/** A new shelf isn't empty: every screen has something to show, and nothing can be broken. */
export async function addFirstBook(author: Author) {
  const docx = await makeFirstBook();
  const path = await author.books.newText();
  await writeToDisk(path, docx);
  await addBook(
    author,
    {
      ...(await measureText(docx)),
      path,
      fileName: "Slack Water.docx",
      label: "A short story to try things on",
    },
    { title: "Slack Water" },
  );
}
