/*
 * Runs the whole analysis editor in a browser and checks what an author meets there: the
 * clipboard, the notice of a full storage, the marks of an overlay, the pages that name somebody
 * and the export as PDF. `openBook` mounts it on a generated document and returns once the view
 * and the toolbar are there. The tests then act by clicks, keys and events or straight on the
 * view, and poll where the outcome comes later. The clipboard history is shared by the tests, so
 * the one that compares its entries clears it first.
 */
import "../../ui/theme.css";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import { makeDocx } from "../../model/read/docxFixture";
import type { BookRecord } from "../../services/records/bookRecord";
import { openRoot } from "../../ui/rootFixture";
import { clipboardHistoryService } from "../extras/clipboard/clipboardHistoryService";
import { StoryPages } from "../storyPages/StoryPages";
import { AnalysisEditorWrapper } from "./AnalysisEditorWrapper";

const nothing = () => {};

/**
 * One character and nothing else: there is a name to mark, but no pacing data, which leaves that
 * switch disabled.
 */
const book: BookRecord = {
  id: "bells",
  manuscriptAnalysis: { characterAnalysis: { characters: [{ id: "ines", name: "Ines Tolland" }] } },
};

async function openBook(body: string) {
  // Stubbed before anything is mounted, so that requests made at the start get an empty answer
  // too.
  vi.stubGlobal("fetch", async () => Response.json({}));
  onTestFinished(() => void vi.unstubAllGlobals());
  const { root } = await openRoot();
  const { buffer } = await makeDocx(body);
  const editor: { current: DocxEditorHandle | null } = { current: null };
  // Read through the ref at each call, since the view comes only after the document has loaded.
  const getView = () => editor.current?.getEditorRef()?.getView();
  const storyPages = new StoryPages();
  root.render(
    <AnalysisEditorWrapper
      book={book}
      docxEditorRef={editor}
      docxEditBuffer={buffer}
      onEditorDirty={nothing}
      rememberText={() => {
        // ProseMirror never changes a document in place: an edit makes a new one, so the same
        // object means the same text.
        const text = getView()?.state.doc;
        return () => getView()?.state.doc === text;
      }}
      onSelectionChange={nothing}
      onAddObject={async () => {}}
      onUpdateBook={nothing}
      onToggleWritingIntelligence={nothing}
      onToggleClipboardHistory={nothing}
      storyPages={storyPages}
      clipboardHistoryEnabled
      token="a token"
      userEmail="ruth@example.org"
      cursorEffectsConfig={null}
      caretShape="line"
    />,
  );
  await expect.poll(getView, { timeout: 30_000 }).toBeTruthy();
  await expect.element(page.getByRole("button", { name: "Toggle track changes" })).toBeVisible();
  return { editor: editor.current!.getEditorRef()!, view: getView()!, storyPages };
}

/**
 * A bold "Ines" before plain text lets the tests see whether looks survive. The second paragraph
 * gives a selection somewhere to end.
 */
const BODY = `<w:p><w:r><w:rPr><w:b/></w:rPr><w:t>Ines</w:t></w:r><w:r><w:t> &lt; Bram</w:t></w:r></w:p>
  <w:p><w:r><w:t>Pell</w:t></w:r></w:p>`;

test("text keeps its looks within the manuscript, its emphasis from elsewhere, and is recorded once", async () => {
  clipboardHistoryService.clearHistory();
  const { editor, view } = await openBook(BODY);
  // Returns the clipboard it was given, so that what the editor wrote at a cut can be handed to
  // the paste.
  const send = (type: "copy" | "cut" | "paste", clipboardData = new DataTransfer()) => {
    const event = new ClipboardEvent(type, { clipboardData, cancelable: true, bubbles: true });
    view.dom.dispatchEvent(event);
    return clipboardData;
  };
  // Asterisks stand for any mark, bold or italic alike.
  const listTexts = () =>
    view.state.doc.children.map(({ children }) =>
      children.map(({ text, marks }) => (marks.length > 0 ? `*${text}*` : text)).join(""),
    );

  // The first text runs from 1 to 12, and 14 is the start of the second paragraph. The selection
  // thus takes in the paragraph's end, which gives the line breaks in the copied text.
  editor.setSelection(1, 14);
  const copied = send("copy");
  expect(copied.getData("text/plain")).toBe("Ines < Bram\n\n");
  editor.setSelection(1, 5);
  const cut = send("cut");
  // One before the end of the content is still inside the last paragraph, just after "Pell".
  editor.setSelection(view.state.doc.content.size - 1);
  send("paste", cut);
  expect(listTexts()).toEqual([" < Bram", "Pell*Ines*"]);

  const foreign = new DataTransfer();
  // Looks that a paste from elsewhere must lose; only the emphasis of `<i>` is to stay.
  const looks = "color:red;font-size:30px;text-align:center";
  const picture = `<img src="https://example.org/a.png">`;
  foreign.setData(
    "text/html",
    `<p style="${looks}"><i style="${looks}">one</i></p><p>two${picture}</p>`,
  );
  foreign.setData("text/plain", "one\r\n\r\ntwo");
  editor.setSelection(1);
  send("paste", foreign);
  expect(listTexts()).toEqual(["*one*", "two < Bram", "Pell*Ines*"]);
  // The asterisks don't tell which mark it is: this shows that italic came alone, without colour
  // or size.
  expect(view.state.doc.firstChild?.firstChild?.marks.map(({ type }) => type.name)).toEqual([
    "italic",
  ]);
  await expect.element(page.getByText("A picture was left out")).toBeVisible();

  const texts = clipboardHistoryService.getHistory().map(({ text }) => text);
  // Newest first, and one entry each for the copy and the cut; the two pastes add none.
  expect(texts).toEqual(["Ines", "Ines < Bram\n\n"]);
});

test("the author hears of copied texts that can't be stored", async () => {
  await openBook(BODY);
  // Set up after the editor has opened, so that only later writes fail.
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("The disk is full", "QuotaExceededError");
  });
  onTestFinished(() => void vi.restoreAllMocks());
  clipboardHistoryService.addEntry("Ines");
  await expect.element(page.getByText("last until you close Quillet")).toBeVisible();
});

test("a name is marked and explained once its overlay is on", async () => {
  await openBook(BODY);
  await page.getByRole("button", { name: "Toggle analysis overlays panel" }).click();
  await expect.element(page.getByRole("switch", { name: "Pacing Heatmap" })).toBeDisabled();
  await page.getByText("Entity Highlights").click();
  await userEvent.keyboard("{Escape}");
  // A live collection: polling its length sees marks that are painted later.
  const marks = document.getElementsByClassName("highlight-box");
  // Neither Bram nor Pell is in the analysis, so "Ines" is the only mark.
  await expect.poll(() => marks.length).toBe(1);
  await userEvent.click(marks[0]!);
  await expect.element(page.getByRole("dialog", { name: "Ines Tolland" })).toBeVisible();
});

test("the pages that name somebody are those of the editor, also after edits", async () => {
  const newPage = `<w:p><w:pPr><w:pageBreakBefore/></w:pPr><w:r><w:t>Rain</w:t></w:r></w:p>`;
  // Each "Rain" begins a page. The first body follows the twelfth on its page, the second follows
  // the thirteenth, so the names are on pages 12 and 13.
  const { editor, view, storyPages } = await openBook(newPage.repeat(12) + BODY + newPage + BODY);
  onTestFinished(storyPages.subscribe(() => {}));
  const readPages = () => {
    // Before there is a snapshot the text ends in "of undefined", which matches no expectation,
    // and the polling goes on.
    const { pageCount, pageEntityMentions = [] } = storyPages.getSnapshot() ?? {};
    const pages = pageEntityMentions.flatMap((page, index) =>
      page?.entities?.length ? index + 1 : [],
    );
    return `${pages} of ${pageCount}`;
  };
  await expect.poll(readPages, { timeout: 10_000 }).toBe("12,13 of 13");
  const { tr, doc } = view.state;
  // Without its first paragraph the book is a page shorter, so 12 and 13 become 11 and 12. The
  // name put at the start of what is now the first paragraph adds page 1.
  editor.dispatch(tr.delete(0, doc.child(0).nodeSize).insertText("Ines: ", 1));
  await expect.poll(readPages).toBe("1,11,12 of 12");
});

test("a PDF is made of the text as it stands, and the author hears when there is none", async () => {
  const { view } = await openBook(BODY);
  const requests: string[] = [];
  const saveFileGeneric = vi.fn(async () => true);
  vi.stubGlobal("DesktopBridge", { saveFileGeneric });
  // Saving the draft is answered at once, while the PDF waits for `printed`, which lets a test
  // hold it back.
  const answer = (status: number, printed = Promise.resolve()) =>
    vi.stubGlobal("fetch", async (url: string, { method = "GET" }: RequestInit = {}) => {
      requests.push(`${method} ${new URL(url).pathname}`);
      if (method === "PUT") return Response.json({});
      await printed;
      // The name comes with a path, of which only "Bells.pdf" may reach the file dialog.
      const headers = { "Content-Disposition": `attachment; filename="../../Bells.pdf"` };
      return new Response("%PDF-", { status, headers });
    });
  const button = page.getByRole("button", { name: "Export as PDF" });

  answer(200);
  await button.click();
  await expect.poll(() => saveFileGeneric.mock.calls).toEqual([[expect.anything(), "Bells.pdf"]]);
  // The draft goes first, so that the PDF is made of the text as it stands.
  expect(requests).toEqual(["PUT /api/books/bells/draft", "GET /api/books/bells/export/pdf"]);

  answer(503);
  await button.click();
  await expect.element(page.getByText("The PDF could not be exported.")).toBeVisible();
  await expect.element(button).toBeEnabled();

  // Who goes on writing is not interrupted by a file dialog, and gets no PDF without the new words.
  saveFileGeneric.mockClear();
  // The empty string leaves the text alone, so the finished PDF is saved without a request.
  // "Twice. " changes it, and the second press saves the draft and fetches a new PDF.
  for (const newWords of ["", "Twice. "]) {
    let finish = () => {};
    const isPrinted = new Promise<void>((resolve) => {
      finish = resolve;
    });
    // Held back until `finish`, or the export could be over before "Keep writing" is pressed.
    answer(200, isPrinted);
    await button.click();
    await page.getByRole("button", { name: "Keep writing" }).click();
    finish();
    await expect.element(page.getByText("The PDF is ready.")).toBeVisible();
    await page.getByRole("button", { name: "Dismiss" }).last().click();
    expect(saveFileGeneric).not.toHaveBeenCalled();
    if (newWords) view.dispatch(view.state.tr.insertText(newWords, 1));
    // Forgets the requests of the first press, so that only those of the second are counted.
    requests.length = 0;
    await button.click();
    await expect.poll(() => saveFileGeneric.mock.calls.length).toBe(1);
    expect(requests).toHaveLength(newWords ? 2 : 0);
    saveFileGeneric.mockClear();
  }
});
