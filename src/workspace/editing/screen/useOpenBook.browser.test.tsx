/*
 * Mounts a small screen around the hook in a real browser and follows which open book it returns
 * while ids change in two ways: handed over by the open book itself, or given from outside. The
 * buttons stand for those events, and the paragraph tells by identity whether the first object is
 * still there.
 */
import { useState } from "react";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test } from "vitest";
import { page } from "vitest/browser";
import type { BookRecord } from "../../../services/records/bookRecord";
import { useOpenBook } from "./useOpenBook";

const docxBuffer = new ArrayBuffer(0);

function Screen() {
  const [book, onBookUpdated] = useState<BookRecord>({ id: "tides" });
  const openBook = useOpenBook({ book, docxBuffer, isRecovered: false, onBookUpdated });
  // State ignores later initial values, so this stays the object of the first render.
  const [first] = useState(openBook);
  return (
    <>
      <p>{openBook === first ? "the same text" : "another text"}</p>
      <button type="button" onClick={() => openBook.handOver({ id: "tides-2" })}>
        New version
      </button>
      <button type="button" onClick={() => onBookUpdated({ id: "towers" })}>
        Other book
      </button>
      <button type="button" onClick={() => first.handOver({ id: "tides-3" })}>
        Late answer
      </button>
    </>
  );
}

test("a text stays when its book gets another id, and goes with another book", async () => {
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  onTestFinished(() => root.unmount());
  root.render(<Screen />);
  const text = page.getByRole("paragraph");
  await page.getByRole("button", { name: "New version" }).click();
  await expect.element(text).toHaveTextContent("the same text");
  await page.getByRole("button", { name: "Other book" }).click();
  await expect.element(text).toHaveTextContent("another text");
  // The book that has left the screen hands over an id belatedly. That must not bring it back,
  // even after the current one has handed over its own.
  await page.getByRole("button", { name: "Late answer" }).click();
  await page.getByRole("button", { name: "New version" }).click();
  await expect.element(text).toHaveTextContent("another text");
});
