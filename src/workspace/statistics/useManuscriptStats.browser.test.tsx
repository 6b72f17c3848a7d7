/*
 * Runs the hook in a browser inside a button that shows its figures and, when clicked, writes into
 * the text. The view and the layout are shared by the whole module: the text is there from the
 * start, while the layout stays null until the test sets it. Time moves only when the test
 * advances the faked timers.
 */
import { EditorView } from "prosemirror-view";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test, vi } from "vitest";
import { page } from "vitest/browser";
import { stateOf } from "../../editor/schema/testDocs";
import { useManuscriptStats } from "./useManuscriptStats";

const view = new EditorView(null, { state: stateOf("Once upon a time") });
let layout: { pages: string[] } | null = null;
const editor = {
  current: { getEditorRef: () => ({ getView: () => view, getLayout: () => layout }) },
};
/**
 * Kept outside the component because the hook begins its wait anew whenever it gets another
 * buffer.
 */
const buffer = new ArrayBuffer(7);

function Figures({ bookId, wordCount }: { bookId: string; wordCount: number }) {
  const book = { id: bookId, versionMetrics: { wordCount } };
  const { stats, isLoading, noteEdit } = useManuscriptStats({ book, buffer, editor });
  const write = () => {
    view.dispatch(view.state.tr.insertText("Not ", 1));
    noteEdit();
  };
  return (
    <button type="button" onClick={write}>
      {stats.wordCount} words, {stats.pageCount} pages{isLoading && " …"}
    </button>
  );
}

test("the figures follow the text, and begin anew with another book", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  onTestFinished(() => {
    root.unmount();
    vi.useRealTimers();
  });
  const figures = page.getByRole("button");
  root.render(<Figures bookId="novel" wordCount={900} />);
  await expect.element(figures).toHaveTextContent("900 words, pages …");
  // A long book takes its time on a busy machine, and its first pages are there before the others.
  vi.advanceTimersByTime(5000);
  // The looks after 1000 and 3000 ms have passed without a layout, so the recorded 900 still
  // stands, though the view holds four words.
  await expect.element(figures).toHaveTextContent("900 words, pages …");
  layout = { pages: ["one", "two"] };
  // This makes 6000 ms in all, when the look that repeats every 3000 ms comes round for the second
  // time.
  vi.advanceTimersByTime(1000);
  await expect.element(figures).toHaveTextContent("4 words, 2 pages");
  await figures.click();
  // The first recount after an edit is due 600 ms after the last key press.
  vi.advanceTimersByTime(600);
  await expect.element(figures).toHaveTextContent("5 words, 2 pages");
  root.render(<Figures bookId="sequel" wordCount={70} />);
  // No timer has run since the change of book, so these figures come from the new record and not
  // from the view, which still holds the old text.
  await expect.element(figures).toHaveTextContent("70 words, pages …");
});
