/*
 * Drives a real `EditingSession` in a browser: positions, clipboard, typed letters, input methods,
 * and how much of a long text the hidden element holds. A test opens a session on its own host,
 * sends it calls or DOM events, and then compares two things that may differ for a while: the
 * state, which holds at once, and the element, which may follow later. Input methods and some keys
 * go through the browser itself, so those tests need the focus in the text first. Texts are mostly
 * built so that plain counting gives the positions.
 */
import "./HiddenEditingView.css";
import { selectAll } from "prosemirror-commands";
import type { Node } from "prosemirror-model";
import { Plugin } from "prosemirror-state";
import { expect, onTestFinished, test } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import { addArrivingText } from "../../schema/base/arrivingText";
import { setAlignment, toggleBold } from "../../schema/commands";
import { schema, singletonManager } from "../../schema/schema";
import { marked, p, row, show } from "../../schema/testDocs";
import { paragraphsIn } from "../../state/convert/commentRanges";
import { documentOf, para, show as showParagraph, styled } from "../../state/convert/testModel";
import type { EditingSource } from "./createInitialState";
import { EditingSession } from "./EditingSession";

/**
 * The paragraph opens at 0, "ab" runs from 1 to 3, the picture stands at 3 and the content ends at
 * 4.
 */
const TEXT = schema.node("paragraph", null, [
  schema.text("ab"),
  schema.node("image", { src: "data:," }),
]);

/** The table begins behind the paragraph at 5, and its cells at 7 and 12. */
const BLOCKS = [TEXT, row("c", "d")];

// Three of these rows take a fallback. Position 2 lies in text, which cannot be selected as a
// node, so a caret is set. 1 and 2 are not in a table, so creating the cell selection throws and
// text is selected. 5 and 0 lie between blocks, so each end moves to the nearest text inside: 5
// back to 4, and 0 on to 1.
test.each<[string, (session: EditingSession) => void, object]>([
  ["a picture", (session) => session.setNodeSelection(3), { type: "node", anchor: 3 }],
  ["a place", (session) => session.setNodeSelection(2), { type: "text", anchor: 2, head: 2 }],
  ["cells", (session) => session.setCellSelection(7, 12), { type: "cell", anchor: 7, head: 12 }],
  ["text", (session) => session.setCellSelection(1, 2), { type: "text", anchor: 1, head: 2 }],
  ["text near by", (session) => session.setSelection(5, 0), { type: "text", anchor: 4, head: 1 }],
])("selects %s where that is what stands there", (_what, select, expected) => {
  const session = openSession(BLOCKS);
  select(session);
  expect(session.getState()?.selection.toJSON()).toEqual(expected);
});

// Both pastes go to position 4, right behind "one". The second therefore lands before the bold
// word, which moves to the end of the new paragraph.
test("plain text is pasted in the look of the place, formatted text in its own", () => {
  const session = openSession([p({ alignment: "both" }, "one")]);
  const paste = (type: string, content: string) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", "plain");
    // For "text/plain" this replaces the value set above, and the clipboard then has no HTML: just
    // that sends the paste down the path for plain text.
    clipboardData.setData(type, content);
    session.setSelection(4);
    session.getView()?.dom.dispatchEvent(new ClipboardEvent("paste", { clipboardData }));
  };
  paste("text/html", "<b>bold</b>");
  paste("text/plain", "two\nthree");
  expect(show(session.getState())).toBe(
    "onetwo{alignment:both} / three|<bold>bold</>{alignment:both}",
  );
});

test("text brings the styles of its book along, and takes them back when the paste is undone", () => {
  const open = (text: string, styleId: string) => {
    const styles = { styles: [{ styleId, type: "paragraph", pPr: { alignment: "center" } }] };
    const document = documentOf([styled({ styleId }, text)], { styles });
    return openSession([], singletonManager.getPlugins(), { document, styles });
  };
  // Two sessions have two book ids, so the target treats the text as coming from another book.
  const [source, target] = [open("One", "Title"), open("two", "Body")];
  source.setSelection(0, 4);
  // Both sessions get this same object: "copy" fills it and "paste" reads it, without the
  // clipboard of the system.
  const clipboardData = new DataTransfer();
  const press = (session: EditingSession, type: string) =>
    session.getView()?.dom.dispatchEvent(new ClipboardEvent(type, { clipboardData }));
  press(source, "copy");
  press(target, "paste");
  // The document is converted anew on each call, so this sees what the paste and the undo did to
  // the styles.
  const styleIds = () => target.getDocument()?.package.styles?.styles.map((one) => one.styleId);
  expect(styleIds()).toEqual(["Body", "Title"]);
  target.undo();
  expect(styleIds()).toEqual(["Body"]);
});

test("what was cut comes back with all that no page shows, and what was changed elsewhere as it is now", () => {
  const mark = { type: "rawXml", xml: "<w:proofErr/>" } as const;
  const document = documentOf([para("one ", mark, "two"), para("three")]);
  const session = openSession([], singletonManager.getPlugins(), { document });
  const press = (type: string, clipboardData: DataTransfer) =>
    session.getView()?.dom.dispatchEvent(new ClipboardEvent(type, { clipboardData }));
  const readText = () =>
    paragraphsIn(session.getDocument()?.package.document.content ?? []).map(showParagraph);
  session.executeCommand(selectAll);
  const copied = new DataTransfer();
  press("cut", copied);
  press("paste", copied);
  expect(readText()).toEqual(["one  <rawXml> two", "three"]);

  // The clipboard now differs from what the session kept at the cut. The altered text has to win,
  // so it is changed in both formats, whichever the paste reads.
  const changed = new DataTransfer();
  for (const type of ["text/html", "text/plain"]) {
    changed.setData(type, copied.getData(type).replace("three", "four"));
  }
  session.executeCommand(selectAll);
  press("paste", changed);
  expect(readText().at(-1)).toBe("four");
});

test("text without a key takes the place of two paragraphs and leaves the line break behind them", () => {
  const line = schema.node("hardBreak");
  const session = openSession([p({}, "one"), p({}, "two", line, "three")]);
  // From behind the "o" of "one" to behind the "tw" of "two". What remains is one paragraph with
  // three children: "o“o", the line break and "three".
  session.setSelection(2, 8);
  const event = new InputEvent("beforeinput", { inputType: "insertText", data: "“" });
  session.getView()?.dom.dispatchEvent(event);
  expect(session.getState()?.doc.children.map(({ childCount }) => childCount)).toEqual([3]);
});

// None of these counts as a typed letter: the first key has a long name, the second is held with
// Ctrl, and the third is no key at all. The third also has no target range, so the view just
// catches up and selects no word.
test.each([
  new KeyboardEvent("keydown", { key: "ArrowLeft" }),
  new KeyboardEvent("keydown", { key: "a", ctrlKey: true }),
  new InputEvent("beforeinput", { inputType: "insertReplacementText" }),
])("what was typed is shown before the browser goes by it: $type", (event) => {
  const session = openSession([p({}, "one")]);
  const element = session.getView()?.dom;
  // The toolkit passes over a keypress whose `charCode` is 0, so a made-up event needs one.
  const letter = { key: "s", charCode: 115 };
  element?.dispatchEvent(new KeyboardEvent("keypress", letter));
  // The keydown of a plain letter must not make the view catch up, or typing would never be put
  // off.
  element?.dispatchEvent(new KeyboardEvent("keydown", letter));
  expect([show(session.getState()), element?.textContent]).toEqual(["ones|", "one"]);
  element?.dispatchEvent(event);
  expect(element?.textContent).toBe("ones");
});

test("a word that the browser replaces right after typing stays selected", () => {
  const session = openSession([p({}, "one two")]);
  session.setSelection(4);
  const { dom } = session.getView() ?? {};
  const text = dom?.querySelector("p")?.firstChild ?? document;
  // Offsets 4 to 7 are "two" in the element, which still shows "one two". In the state the "s" has
  // pushed the word on by one, from 5–8 to 6–9, and the selection has to follow.
  const word = { startContainer: text, startOffset: 4, endContainer: text, endOffset: 7 };
  dom?.dispatchEvent(new KeyboardEvent("keypress", { key: "s", charCode: 115 }));
  const targetRanges = [new StaticRange(word)];
  dom?.dispatchEvent(
    new InputEvent("beforeinput", { inputType: "insertReplacementText", targetRanges }),
  );
  expect(show(session.getState())).toBe("ones [two]");
});

test("an input method writes and gives up in a long paragraph", async () => {
  const session = openSession([p({}, "a".repeat(30_000))]);
  session.focus();
  session.setSelection(15_001);
  const written: (string | undefined)[] = [];
  // The empty text gives the composition up: nothing of it may stay, and the caret must be back
  // where it was.
  for (const text of ["か", "かな", ""]) {
    await compose(text);
    written.push(session.getState()?.doc.textContent.replaceAll("a", ""));
  }
  expect(written).toEqual(["か", "かな", ""]);
  expect(session.getState()?.selection.head).toBe(15_001);
});

test("an input method goes on while the rest of a book arrives behind its long paragraph", async () => {
  const session = openSession([p({}, "a".repeat(30_000))]);
  session.focus();
  session.setSelection(15_001);
  await compose("か");
  const arrive = () => {
    const state = session.getState();
    if (state) session.dispatch(addArrivingText(state, Array(1000).fill(p({}, "a"))));
  };
  // Runs in the middle of the next `compose`, so the 1000 paragraphs arrive while the word is
  // still open.
  session.getView()?.dom.addEventListener("compositionupdate", arrive, { once: true });
  await compose("かな");
  await compose("仮名");
  expect(session.getState()?.doc.textContent.replaceAll("a", "")).toBe("仮名");
});

test("a word that is being composed stays where it is when the author clicks elsewhere", async () => {
  const session = openSession([p({}, "one two")]);
  session.focus();
  session.setSelection(5);
  await compose("か");
  // Setting a selection first finishes the composition, which keeps the word in the text.
  session.setSelection(2);
  expect([show(session.getState()), session.isFocused()]).toEqual(["o|ne かtwo", true]);
});

test("a word composed in the place of another is undone together with it", async () => {
  const session = openSession([p({}, "No. two")], singletonManager.getPlugins());
  session.focus();
  session.setSelection(5, 8);
  await compose("か");
  session.setSelection(6);
  expect(show(session.getState())).toBe("No. か|");
  session.undo();
  expect(show(session.getState())).toBe("No. [two]");
});

test("plug-ins hear of each typed letter at once, and of each only once", () => {
  const heard: string[] = [];
  const listener = new Plugin({
    view: () => ({
      update: ({ state }, before) =>
        heard.push(`${before.doc.textContent} → ${state.doc.textContent}`),
    }),
  });
  const session = openSession([p({}, "one")], [listener]);
  // Opening the session has already put the blocks in with a transaction that the listener heard.
  heard.length = 0;
  // Both letters carry the same `charCode`, yet the second arrives as "t": the text comes from
  // `key`.
  for (const letter of ["s", "t"]) {
    session
      .getView()
      ?.dom.dispatchEvent(new KeyboardEvent("keypress", { key: letter, charCode: 115 }));
  }
  // This also shows the letters that were waiting. The listener must hear of the new selection
  // alone, not of the letters again.
  session.setSelection(1);
  expect(heard).toEqual(["one → ones", "ones → onest", "onest → onest"]);
});

test("the rest of a book is shown in steps, and at once as far as the caret", async () => {
  const session = openSession([p({}, "0")]);
  const { dom, state } = session.getView() ?? {};
  const rest = Array.from({ length: 4999 }, (_, index) => p({}, `${index + 1}`));
  if (state) session.dispatch(state.tr.insert(state.doc.content.size, rest));
  const countBlocks = () => dom?.childElementCount;
  // One block was shown, so the first step reaches 1 + 500 = 501 blocks.
  expect(countBlocks()).toBeLessThan(3000);
  session.getState()?.doc.forEach(({ textContent }, pos) => {
    // Block 3000 has the index 3000, so the view now shows 3000 + 500 = 3500 blocks at once; the
    // last 1500 follow in idle time.
    if (textContent === "3000") session.setSelection(pos + 1);
  });
  expect(dom?.children[3000]?.textContent).toBe("3000");
  expect(countBlocks()).toBeLessThan(5000);
  await expect.poll(countBlocks).toBe(5000);
});

test("of a long text little is shown, also when all of it has changed, and its elements stay", () => {
  const session = openSession(Array.from({ length: 1000 }, () => p({}, "a")));
  const { dom } = session.getView() ?? {};
  // The selection ends at index 1000, beyond the last block, so all blocks get their elements now
  // and `elements` is complete.
  session.executeCommand(selectAll);
  const elements = [...(dom?.children ?? [])];
  session.executeCommand(toggleBold);
  session.executeCommand(setAlignment("center"));
  expect(dom?.querySelector("p")?.style.textAlign).toBe("center");
  expect([...(dom?.children ?? [])]).toEqual(elements);
  session.setSelection(1);
  // The far paragraphs are bold in the state, although the element shows hardly any of their text.
  expect(session.getState()?.doc.lastChild?.firstChild?.marks).toHaveLength(1);
  expect(dom?.textContent?.length).toBeLessThan(50);
});

test("Backspace takes the last word of a cell, in a long text too", async () => {
  for (const count of [1, 1000]) {
    const others = Array.from({ length: count }, () => p({}, "a"));
    const session = openSession([row("one two", "three"), ...others]);
    // The end of "one two": the table, row, cell and paragraph open at 0 to 3, and the text runs
    // from 4 to 11.
    session.setSelection(11);
    session.focus();
    await userEvent.keyboard("{Control>}{Backspace}{/Control}");
    expect(session.getState()?.doc.firstChild?.textContent).toBe("one three");
  }
});

test("of a long paragraph little is shown, and the rest stays when the browser writes into it", async () => {
  const bold = { bold: {} };
  // Neighbours differ in their marks, so they cannot merge and the paragraph keeps 30,000
  // children.
  const pieces = Array.from({ length: 30_000 }, (_, index) => marked("a", index % 2 ? bold : {}));
  const session = openSession([p({}, ...pieces)]);
  session.setSelection(15_001);
  const { dom } = session.getView() ?? {};
  expect(dom?.querySelectorAll("*").length).toBeLessThan(5000);
  // With -1 this finds the text before the caret, the letter at index 14,999. The "b" written
  // behind it gets index 15,000 and joins that piece, so the number of children stays the same.
  const text = session.getView()?.domAtPos(15_001, -1).node;
  if (text instanceof Text) text.data = "ab";
  dom?.firstElementChild?.setAttribute("style", "color: red"); // lets the toolkit read all of it
  // The toolkit learns of changes in the element from a mutation observer, which reports them
  // later.
  await expect.poll(() => session.getState()?.doc.textContent.indexOf("b")).toBe(15_000);
  expect(session.getState()?.doc.firstChild?.childCount).toBe(30_000);
});

async function compose(text: string): Promise<void> {
  const [selectionStart, selectionEnd] = [text.length, text.length];
  // Goes to whatever has the focus in the page, so the session must be focused before.
  await cdp().send("Input.imeSetComposition", { text, selectionStart, selectionEnd });
  // The browser tells a little later where it has put the caret.
  await new Promise((resolve) => setTimeout(resolve, 50));
}

function openSession(
  blocks: readonly Node[],
  externalPlugins: readonly Plugin[] = [],
  source: EditingSource = { document: null },
): EditingSession {
  const session = new EditingSession({ ...source, externalPlugins });
  const host = document.body.appendChild(document.createElement("div"));
  host.className = "paged-editor__hidden-pm";
  session.createView(host);
  // Runs after a failed test too, so that no old view keeps the focus or its listeners.
  onTestFinished(() => {
    session.destroyView();
    host.remove();
  });
  const state = session.getState();
  // With no blocks, the text that `source` brought stays. This transaction is neither typed nor an
  // arrival, so the element is updated before the session is handed out.
  if (state && blocks.length > 0)
    session.dispatch(state.tr.replaceWith(0, state.doc.content.size, blocks));
  return session;
}
