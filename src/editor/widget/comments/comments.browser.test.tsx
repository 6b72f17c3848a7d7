/*
 * Drives the comments, tracked changes and story objects of the widget in a real browser. Most
 * tests build a small book in memory, open it, act through labels and keys as an author would, and
 * then look at the page or at the XML of a save. Showing another buffer at the same desk stands
 * for closing one book and opening the next. The last test renders the sidebar without the widget,
 * for an owner that passes in no drafts.
 */
import "../../../ui/tokens.css";
import { TextSelection } from "prosemirror-state";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { makeDocx } from "../../../model/read/docxFixture";
import { openRoot } from "../../../ui/rootFixture";
import { openWidget, paragraph } from "../widgetFixture";
import { createComment } from "./createComment";
import { CommentsSidebar } from "./sidebar/CommentsSidebar";
import type { UnsentComment } from "./unsentComment";

/**
 * Page sizes count in twentieths of a point, so this page is 450 by 300 points. The section
 * properties have to come last in the body, hence after the paragraphs.
 */
const SECTION = '<w:sectPr><w:pgSz w:w="9000" w:h="6000"/></w:sectPr>';
const book = async (text: string) => (await makeDocx(paragraph(text) + SECTION)).buffer;

/**
 * Without exact, a name would also match any longer one that contains it.
 */
const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
/**
 * A double click takes one word of the first run. The books that use this hold a single word, so
 * all their text is selected.
 */
const select = (desk: { element: Element }) =>
  userEvent.dblClick(desk.element.querySelector(".layout-run-text")!);

test("comments are written, answered, saved and found again, and stay with their book", async () => {
  const onChange = vi.fn();
  const desk = await openWidget({ documentBuffer: await book("Bells"), author: "Ann", onChange });
  await desk.seesText("Bells");
  // Saved before any comment, to compare with the save made while one is being written.
  const untouched = (await desk.save())?.get("word/document.xml");
  const sidebar = page.getByLabelText("Comments and changes");
  await expect.element(sidebar).not.toBeInTheDocument();

  await select(desk);
  await press("Add comment");
  await userEvent.keyboard("Louder!");
  // The words carry a pending mark by now, and a save has to leave it out.
  expect((await desk.save())?.get("word/document.xml")).toBe(untouched);
  await userEvent.keyboard("{Enter}");
  // Starting the comment put the caret behind the selected word, so these letters are added to
  // "Bells" and do not replace it.
  await userEvent.keyboard(" ring"); // the text has the keyboard again
  await desk.seesText("Bells ring");

  await page.getByText("Louder!").click();
  await page.getByPlaceholder("Reply or add others with @").click();
  // Sending the comment has already called it; from here only the reply can.
  onChange.mockClear();
  await userEvent.keyboard("Why?{Enter}");
  expect(onChange).toHaveBeenCalled(); // or nobody would save it
  const saved = await desk.handle.save();

  desk.show({ documentBuffer: await book("Second"), author: "Ann" });
  await desk.seesText("Second");
  await expect.element(sidebar).not.toBeInTheDocument();
  desk.show({ documentBuffer: saved!, author: "Ann" });
  await desk.seesText("Bells ring");
  await page.getByText("Louder!").click();
  await expect.element(page.getByText("Why?")).toBeVisible();
  // The reply stands in the card of its comment and has none of its own.
  expect(desk.element.querySelectorAll(".docx-comment-card")).toHaveLength(1);

  await press("Resolve");
  await expect.element(page.getByText("Louder!")).not.toBeInTheDocument();
  // A resolved comment has left the sidebar, but its text keeps the mark, and a click there shows
  // it again.
  await userEvent.click(desk.element.querySelector(".layout-page [data-comment-id]")!);
  await expect.element(page.getByText("Louder!")).toBeVisible();
  await press("More options");
  await page.getByRole("menuitem", { name: "Delete" }).click();
  const parts = await desk.save();
  // Without a space the pattern also covers the range marks in the text. With one, in the next
  // line, it passes over the root element "w:comments" and finds single comments, the reply
  // included, which goes with its parent.
  expect(parts?.get("word/document.xml")).not.toContain("<w:comment");
  expect(parts?.get("word/comments.xml")).not.toContain("<w:comment ");
});

test("what two people did to the same words has a card for each of them", async () => {
  // The length of the name serves as id: 3 for Ann and 5 for Benno, so the two changes stay apart.
  const change = (name: string, author: string, text: string) =>
    `<w:${name} w:id="${author.length}" w:author="${author}">${text}</w:${name}>`;
  const text = change(
    "ins",
    "Ann",
    change("del", "Benno", "<w:r><w:delText>Bells</w:delText></w:r>"),
  );
  const { buffer } = await makeDocx(`<w:p>${text}</w:p>${SECTION}`);
  const desk = await openWidget({ documentBuffer: buffer });
  await desk.seesText("Bells");
  await expect.element(page.getByLabelText("Change by Ann")).toBeVisible();
  await expect.element(page.getByLabelText("Change by Benno")).toBeVisible();
});

test("a comment goes with its text and comes back with it", async () => {
  const desk = await openWidget({ documentBuffer: await book("Bells ring") });
  await desk.seesText("Bells ring");
  // Selects the first word from the caret at the start of the text.
  await userEvent.keyboard("{Control>}{Shift>}{ArrowRight}{/Shift}{/Control}");
  await press("Add comment");
  await userEvent.keyboard("Louder!{Enter}");
  await userEvent.keyboard("{Control>}{Backspace}{/Control}");
  await desk.seesText("ring");
  await expect.element(page.getByText("Louder!")).not.toBeInTheDocument();
  // The review still holds the comment, since Undo may bring its text back; only the save omits
  // it. There may be no comments part at all, hence the fallback.
  expect((await desk.save())?.get("word/comments.xml") ?? "").not.toContain("Louder!");
  await userEvent.keyboard("{Control>}z{/Control}");
  await desk.seesText("Bells ring");
  await expect.element(page.getByText("Louder!")).toBeVisible();
  expect((await desk.save())?.get("word/comments.xml")).toContain("Louder!");
});

test("a comment that was not sent is in its box again when the book is opened, and in no file", async () => {
  let kept: UnsentComment | null = null;
  // Plays the host's store: it outlives the change of books below and holds the last draft it was
  // given, or null.
  const unsentComments = {
    find: async () => kept,
    keep: (comment: UnsentComment | null) => {
      kept = comment;
    },
  };
  const desk = await openWidget({ documentBuffer: await book("Bells"), unsentComments });
  await desk.seesText("Bells");
  await select(desk);
  await press("Add comment");
  await userEvent.keyboard("Louder");

  // "Bells" now begins nine characters later, so its old position would mark the wrong words; the
  // place has to be found by the text.
  const documentBuffer = await book("All day: Bells");
  desk.show({ documentBuffer, unsentComments });
  await desk.seesText("All day: Bells");
  const box = page.getByLabelText("New comment");
  await expect.element(box).toHaveValue("Louder");
  expect((await desk.save())?.get("word/document.xml")).not.toContain("<w:comment");
  await box.fill("Louder!");
  await userEvent.keyboard("{Enter}");
  // Sending empties the box, and the store is told at once, or the draft would come back with the
  // next opening.
  expect(kept).toBeNull();
  const marked = (await desk.save())?.get("word/document.xml") ?? "";
  // The range begins after "All day: ", so the comment has found its word again.
  expect(marked).toMatch(/All day: .*<w:commentRangeStart[^>]*>.*Bells.*<w:commentRangeEnd/);

  await page.getByText("Louder!").click();
  await page.getByLabelText("Reply").click();
  await userEvent.keyboard("Wh");
  // A half-written reply remembers its comment by author, date and text, not by id, and so finds
  // it in the reopened file.
  desk.show({ documentBuffer: (await desk.handle.save())!, unsentComments });
  await page.getByText("Louder!").click();
  await expect.element(page.getByLabelText("Reply")).toHaveValue("Wh");
  await userEvent.keyboard("y?{Enter}");
  await expect.element(page.getByText("Why?")).toBeVisible();
  expect(kept).toBeNull();
});

test("a paragraph that an editor has parted or cut is settled beside the pages", async () => {
  const info = (id: number) => `w:id="${id}" w:author="Ed" w:date="2026-01-01T10:00:00Z"`;
  // A change noted in the properties of the paragraph mark concerns the end of the paragraph, not
  // its words.
  const end = (change: string, id: number) =>
    `<w:pPr><w:rPr><w:${change} ${info(id)}/></w:rPr></w:pPr>`;
  const cut = (id: number, text: string) =>
    `<w:del ${info(id)}><w:r><w:delText>${text}</w:delText></w:r></w:del>`;
  // Seven paragraphs: an inserted end, a deletion that runs across the end of one paragraph into
  // the next, a deletion within an insertion, and two inserted breaks.
  const { buffer } = await makeDocx(
    `<w:p>${end("ins", 1)}<w:r><w:t>Bells </w:t></w:r></w:p>${paragraph("ring")}` +
      `<w:p>${end("del", 2)}${cut(3, "Then")}</w:p><w:p>${cut(4, "rain")}</w:p>` +
      `<w:p><w:ins ${info(6)}>${cut(7, "Hear!")}</w:ins></w:p>` +
      `<w:p><w:ins ${info(5)}><w:r><w:br w:type="page"/></w:r></w:ins></w:p>` +
      `<w:p><w:r><w:t>.</w:t></w:r><w:ins ${info(8)}><w:r><w:br/></w:r></w:ins></w:p>`,
  );
  const desk = await openWidget({ documentBuffer: buffer });
  await press("Toggle comments sidebar");
  await page.getByText('Added "¶"').click();
  await press("Reject");
  await desk.seesText("Bells ringThenrain");
  // One rejection settles changes 2, 3 and 4 together: "Then", the end of its paragraph and
  // "rain". None of them is touched again below.
  await userEvent.click(desk.element.querySelector(".layout-page [data-revision-id='4']")!);
  await press("Reject");
  await page.getByText('Added "[page break]"').click();
  await press("Reject");
  await page.getByText('Added "↵"').click();
  await press("Reject");
  // The same word has two cards. Rejecting the deletion keeps the word, and accepting the
  // insertion then makes it plain text.
  await page.getByText('Deleted "Hear!"').click();
  await press("Reject");
  await page.getByText('Added "Hear!"').click();
  await press("Accept");
  const saved = (await desk.save())?.get("word/document.xml");
  // The space after the name keeps "w:delText" and the like from matching.
  expect(saved).not.toMatch(/<w:(ins|del) /);
  expect(saved).not.toContain("<w:br");
  expect(saved).toContain("Hear!");
  // Of seven paragraphs the first two were joined when the inserted end was rejected; the others
  // stay parted, which leaves six. The brackets in the pattern pass over "w:pPr".
  expect(saved?.match(/<w:p[ >]/g)).toHaveLength(6);
});

test("the pages stay where they are when a new comment opens the sidebar", async () => {
  const { buffer } = await makeDocx(paragraph("Bells").repeat(200));
  const desk = await openWidget({ documentBuffer: buffer });
  await desk.seesText("Bells");
  // Far enough down that the pages have to be scrolled to show it.
  const word = desk.element.querySelectorAll<HTMLElement>(".layout-run-text")[30]!;
  word.scrollIntoView({ block: "center" });
  const { dispatch, getState } = desk.handle.getEditorRef()!;
  const { doc, tr } = getState()!;
  const from = Number(word.dataset.pmStart);
  // Selected by a transaction and not by a click; the five positions are the letters of "Bells".
  dispatch(tr.setSelection(TextSelection.create(doc, from, from + 5)));
  const scroller = desk.element.querySelector(".docx-editor__scroller")!;
  const { scrollTop } = scroller;
  await press("Add comment");
  // Waits until the box is there, so that the scroll position is read after the sidebar has
  // opened.
  await expect.element(page.getByPlaceholder("Add a comment...")).toBeVisible();
  expect(scroller.scrollTop).toBe(scrollTop);
});

test("a name becomes a story object, and what was typed survives a failure", async () => {
  // Only the first call fails; the second attempt goes through.
  const onAddObject = vi.fn().mockRejectedValueOnce(new Error("No connection."));
  const desk = await openWidget({ documentBuffer: await book("Agnes"), onAddObject });
  await desk.seesText("Agnes");
  await select(desk);
  await press("Add comment");
  await userEvent.keyboard("A bell?{Enter}");
  await select(desk);
  await press("Add object");
  const [form, comment] = [page.getByLabelText("New object"), page.getByText("A bell?")];
  const boxOf = (part: typeof form) => part.element().getBoundingClientRect();
  // Both cards belong to the same word, and the form has to stand above the older comment. It is
  // polled because the cards may still be moving.
  await expect.poll(() => boxOf(comment).top - boxOf(form).bottom).toBeGreaterThan(0);
  await press("📍 Location");
  await page.getByLabelText("Description").fill("A barge");
  // Escape neither closes the form nor takes the focus from the box: the "s" makes "A barges",
  // which is what arrives below.
  await userEvent.keyboard("{Escape}s");
  await press("Add object");
  await expect.element(page.getByText("No connection.")).toBeVisible();
  await press("Add object");
  await expect.element(page.getByLabelText("Name")).not.toBeInTheDocument();
  expect(onAddObject.mock.calls.at(-1)).toEqual(["Agnes", "Location", "A barges", ""]);
  // Closing the form put the caret behind the name; were it still selected, this key would replace
  // it.
  await userEvent.keyboard("!");
  await desk.seesText("Agnes!");
});

test("the sidebar keeps what is being written for an owner that only wants what is sent", async () => {
  const { root } = await openRoot();
  const comment = createComment("Louder!", "Ann");
  const editor = createRef<HTMLDivElement>();
  // Both callbacks write to one list, so the order of the calls is compared as well as their
  // arguments.
  const sent: unknown[] = [];
  const send = (...said: unknown[]) => sent.push(said);
  root.render(
    <div ref={editor}>
      <div className="paged-editor__pages">
        <span data-comment-id={comment.id}>Bells</span>
      </div>
      <CommentsSidebar
        comments={[comment]}
        trackedChanges={[]}
        isAddingComment
        onAddComment={send}
        onCommentReply={send}
        editorContainerRef={editor}
      />
    </div>,
  );
  await page.getByRole("textbox", { name: "New comment" }).click();
  await userEvent.keyboard("Softer.{Enter}");
  await page.getByText("Louder!").click();
  await page.getByRole("textbox", { name: "Reply" }).click();
  await userEvent.keyboard("Why?{Enter}");
  // A new comment arrives as text alone, a reply with the id of its parent before it.
  expect(sent).toEqual([["Softer."], [comment.id, "Why?"]]);
});
