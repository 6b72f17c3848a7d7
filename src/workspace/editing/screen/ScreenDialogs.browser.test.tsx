/*
 * Tests the versions and page setup dialogs on a book that has a gcsPath, so the Save button opens
 * the versions dialog and writes no file. Before each test, fetch is replaced by a small service
 * that records what it is asked to change, the screen is mounted, and "My " is typed before "Late
 * text". Every test therefore starts with an unsaved edit and can check both the page and the
 * order of the recorded requests.
 */
import "../../../ui/theme.css";
import { createRoot } from "react-dom/client";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DocxArchive } from "../../../docx/save/DocxArchive";
import { makeDocx } from "../../../model/read/docxFixture";
import { toArrayBuffer } from "../../../model/read/parseDocx";
import { ManuscriptViewerLite } from "./ManuscriptViewerLite";

/** `changes` holds what the service was asked to do, in order. */
const service = { changes: [] as string[], canRestore: true };

const docxWith = async (text: string) =>
  toArrayBuffer(await makeDocx(`<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`));
const textIn = async (docx: Blob) =>
  (await (await DocxArchive.open(await docx.arrayBuffer())).read("word/document.xml"))!
    .replace(/<[^>]+>/g, "")
    .trim();

beforeEach(async () => {
  await page.viewport(1400, 900);
  for (const channel of ["debug", "log", "info", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  // Resets the shared object in place, as the stub and the tests all read the same one.
  Object.assign(service, { changes: [], canRestore: true });
  // Taken before the stub goes in, so that requests outside the API still reach the real fetch.
  const fetchElsewhere = window.fetch;
  vi.stubGlobal("fetch", async (input: string, init: RequestInit = {}) => {
    const { pathname } = new URL(input, window.location.href);
    if (!pathname.startsWith("/api/")) return fetchElsewhere(input, init);
    // For "/api/books/b/versions/v/restore" the part is "versions/v/restore". A path outside this
    // book has no part, is not recorded, and gets the general answer at the end.
    const [, part] = pathname.split("/api/books/b/");
    if (part === "versions") return Response.json({ versions: [{ id: "v", label: "Early" }] });
    if (part === "versions/v/download") return new Response(await docxWith("Early text"));
    // Answers before anything is recorded, so a refused restore never appears among the changes.
    if (part === "versions/v/restore" && !service.canRestore) {
      return new Response("", { status: 404 });
    }
    // An upload is recorded with the text of its file, as in "draft: My Late text". Other requests
    // are recorded by their part alone, and only if they name a method, which leaves out plain
    // reads.
    if (init.body instanceof FormData) {
      service.changes.push(`${part}: ${await textIn(init.body.get("file") as File)}`);
    } else if (part && init.method) service.changes.push(part);
    // The dialog's "Version 2" comes from this number.
    return Response.json({ book: { id: "b", version: 2 } });
  });
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  onTestFinished(() => {
    root.unmount();
    vi.unstubAllGlobals();
  });
  const ignore = () => {};
  root.render(
    <ManuscriptViewerLite
      book={{ id: "b", title: "Mine", gcsPath: "mine.docx" }}
      docxBuffer={await docxWith("Late text")}
      isRecovered={false}
      token="a token"
      userEmail="ruth@example.org"
      user={{ email: "ruth@example.org" }}
      onLogout={ignore}
      onBackToBookshelf={ignore}
      onBookUpdated={ignore}
      onUserRefresh={ignore}
    />,
  );
  await seeText("Late text");
  // The text gets the keyboard in the frame that shows the page.
  await expect.poll(() => document.activeElement?.matches(".ProseMirror")).toBe(true);
  await userEvent.keyboard("My ");
});

const seeText = (text: string) =>
  expect
    .poll(() => document.querySelector(".layout-page")?.textContent, { timeout: 30_000 })
    .toBe(text);
const button = (name: string) => page.getByRole("button", { name, exact: true });

test("a restored text takes the place of that on the screen, which the service keeps", async () => {
  await button("Save").click();
  await button("Restore").click();
  await expect.element(page.getByText("Restored to your draft", { exact: false })).toBeVisible();
  await button("Save version").click();
  await expect.element(page.getByText("Saved as “Version 2”", { exact: false })).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await seeText("Early text");
  // The order matters: the draft with the words just typed has to reach the service before the
  // restore replaces them, or they would be lost.
  expect(service.changes).toEqual(["draft: My Late text", "versions/v/restore", "publish"]);
});

test("what a saved version holds is saved, and what is written after it isn't", async () => {
  const unsaved = page.getByTitle("Unsaved changes", { exact: true });
  await button("Save").click();
  // Opening the dialog stores nothing as a version yet, so the mark must stay until "Save version"
  // is done.
  await expect.element(unsaved).toBeInTheDocument();
  await button("Save version").click();
  await expect.element(page.getByText("Saved as “Version 2”", { exact: false })).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.element(unsaved).not.toBeInTheDocument();
  await userEvent.keyboard("own ");
  await expect.element(unsaved).toBeVisible();
});

test("where restoring fails, the author writes on and the service goes on getting it", async () => {
  service.canRestore = false;
  await button("Save").click();
  await button("Restore").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("Request failed");
  await userEvent.keyboard("{Escape}");
  // The failed restore must leave the editor writable and the draft sync running: these words have
  // to show on the page and be reported as pending.
  await userEvent.keyboard("own ");
  await seeText("My own Late text");
  await expect.element(page.getByText("Cloud sync pending")).toBeVisible();
});

test("the manuscript gets another page, and what was just typed stays", async () => {
  await button("Page Setup").click();
  await page.getByRole("combobox", { name: "Page size" }).click();
  await page.getByRole("option", { name: "A5" }).click();
  await button("Apply").click();
  await button("Confirm").click();
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  const pageWidth = () => document.querySelector<HTMLElement>(".layout-page")?.offsetWidth;
  // A5 is 148 mm wide, which at 96 pixels to the inch is 148 / 25.4 × 96, or about 559 pixels.
  await expect.poll(pageWidth, { timeout: 30_000 }).toBe(559);
  // The caret must still stand after "My ". The space goes in there, the arrow steps back before
  // it, and "own" lands between the two spaces.
  await userEvent.keyboard(" {ArrowLeft}own");
  await seeText("My own Late text");
  await expect.element(page.getByTitle("Unsaved changes", { exact: true })).toBeVisible();
});
