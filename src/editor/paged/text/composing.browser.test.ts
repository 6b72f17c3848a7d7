/*
 * Compares a word written through an input method with the same word typed at once, in a browser
 * driven through its debugging protocol. Two sessions get the same text and selection; one takes
 * the word in composing steps, the other through `typeText`, and what they hold afterwards must be
 * equal, with tracked changes and without. The other tests take single moments at which the
 * browser's caret and the editing state could part: a tab that stays as deleted, a key just
 * before, a paste in between. `select` puts the first text back each time, so one session serves
 * many selections.
 */
import "./HiddenEditingView.css";
import { type Node, Slice } from "prosemirror-model";
import { TextSelection } from "prosemirror-state";
import { expect, onTestFinished, test } from "vitest";
import { cdp } from "vitest/browser";
import { typeText } from "../../schema/input/typeText";
import { schema, singletonManager } from "../../schema/schema";
import { marked, p, row } from "../../schema/testDocs";
import { createSuggestionModePlugin } from "../../state/changes/suggestionModePlugin";
import { EditingSession } from "./EditingSession";

const FONT = { fontFamily: { ascii: "Georgia", hAnsi: "Arial", asciiTheme: "minorHAnsi" } };
const LINK = { hyperlink: { href: "https://example.org", rId: "rId7", tooltip: "There" } };
/**
 * `read` keeps a revision number of 1, so these changes are compared with their number.
 */
const BEN = { revisionId: 1, author: "Ben" };

/**
 * Brings the caret beside marks, tabs, a field, pictures, an empty paragraph and a table row. Tabs
 * and pictures stand at both edges of their paragraphs, where the caret has no text on one side.
 */
const BLOCKS = [
  p({}, "one ", marked("two", FONT), " three"),
  p(
    {},
    marked("ab", { bold: {}, fontSize: { size: 30 } }),
    marked("cd", { comment: { commentId: 3 } }),
  ),
  p({}, marked("here", LINK), marked("1", { footnoteRef: { id: "2" } }), "x"),
  p(
    {},
    schema.node("tab"),
    "a",
    schema.node("field", { fieldType: "PAGE" }),
    "b",
    schema.node("tab"),
  ),
  p({}, schema.node("image", { src: "data:," }), "c", schema.node("image", { src: "data:," })),
  p({}, marked("in", { insertion: BEN }), marked("out", { deletion: BEN }), "y"),
  p({ defaultTextFormatting: { bold: true, fontFamily: { ascii: "Georgia" } } }),
  row("e", p({ numPr: { numId: 1, ilvl: 0 } }, "f")),
  p({}, "end"),
];

const TEXT = schema.node("doc", null, BLOCKS);

/** Before the first tab. */
const TAB = BLOCKS.slice(0, 3).reduce((pos, { nodeSize }) => pos + nodeSize, 1);

/** Vietnamese, as an input method writes it: it gives up each time and begins anew. */
const STEPS = ["v", "", "vi", "", "việt"];

test.each([
  ["", false],
  [" as a tracked change", true],
])(
  "a composed word comes in like a typed one%s, wherever the caret stands",
  async (_how, isTracked) => {
    const [composing, typing] = [openSession(isTracked), openSession(isTracked)];
    for (const selection of listSelections(TEXT)) {
      for (const session of [composing, typing]) session.select(selection);
      typeText(typing.view, "việt");
      // What the protocol writes goes to the element that has the focus. The typing session is
      // changed through its view and needs none.
      composing.view.focus();
      for (const text of STEPS) await compose(text);
      // Ends the composition with the finished word.
      await cdp().send("Input.insertText", { text: "việt" });
      // The selection stands on both sides so that a failure tells where it happened.
      expect([selection, composing.read()]).toEqual([selection, typing.read()]);
    }
  },
);

test("the browser keeps its sign in the place of a tab that stays, marked as deleted", async () => {
  const { view, select } = openSession(true);
  select({ anchor: TAB, head: TAB + 1 });
  view.focus();
  await compose("´");
  // It looks for its caret anew when it paints.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  expect(document.getSelection()?.focusNode?.textContent).toContain("´");
});

test("a composed sign stands where the key before it has moved the caret", async () => {
  const { view, select } = openSession(false);
  select({ anchor: 5, head: 5 });
  view.focus();
  const left = { type: "rawKeyDown", key: "ArrowLeft", windowsVirtualKeyCode: 37 } as const;
  // The composition is sent without waiting for the key's answer, so it follows close behind. The
  // caret goes from 5 to 4, between "one" and its space, and the sign belongs there.
  await Promise.all([cdp().send("Input.dispatchKeyEvent", left), compose("é")]);
  expect(view.state.doc.firstChild?.textContent).toBe("oneé two three");
});

test("text that is pasted while a dead key waits for its letter stands behind its sign", async () => {
  const { view, select } = openSession(false);
  select({ anchor: 5, head: 5 });
  view.focus();
  await compose("´");
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", "new ");
  const paste = { clipboardData, bubbles: true, cancelable: true };
  // Listeners have run when `dispatchEvent` returns, so the text can be read at once. The sign
  // went in at 5, and "new " must come between it and "two".
  view.dom.dispatchEvent(new ClipboardEvent("paste", paste));
  expect(view.state.doc.firstChild?.textContent).toBe("one ´new two three");
});

/** Each place where a caret can stand, and some selections. */
function listSelections(doc: Node): { anchor: number; head: number }[] {
  const places: number[] = [];
  doc.descendants((node, pos) => {
    if (!node.isTextblock) return;
    // The end of the content counts too: an empty paragraph has size 2 and gives the one place
    // `pos + 1`.
    for (let place = pos + 1; place < pos + node.nodeSize; place++) places.push(place);
  });
  // Every third place begins a range. There `index % 9` is 0, 3 or 6, so the head lies 1, 4 or 7
  // places further on: index 3 goes with index 7. Ranges can reach into the next block; one whose
  // head would lie behind the last place is left out.
  const ranges = places.flatMap((anchor, index) => {
    const head = places[index + 1 + (index % 9)];
    return head === undefined || index % 3 > 0 ? [] : { anchor, head };
  });
  return [...places.map((place) => ({ anchor: place, head: place })), ...ranges];
}

function openSession(isTracked: boolean) {
  const session = new EditingSession({
    document: null,
    externalPlugins: [
      createSuggestionModePlugin(isTracked, "Ann"),
      ...singletonManager.getPlugins(),
    ],
  });
  const host = document.body.appendChild(document.createElement("div"));
  host.className = "paged-editor__hidden-pm";
  session.createView(host);
  onTestFinished(() => {
    session.destroyView();
    host.remove();
  });
  const view = session.getView();
  if (!view) throw new Error("There is no view.");
  return {
    view,
    get state() {
      return view.state;
    },
    /** Selects in the text as it was at first. */
    select({ anchor, head }: { anchor: number; head: number }) {
      const { tr } = view.state;
      tr.replace(0, tr.doc.content.size, new Slice(TEXT.content, 0, 0));
      // Must be resolved in `tr.doc`, the text after the replacement, to which the positions
      // belong.
      tr.setSelection(TextSelection.create(tr.doc, anchor, head));
      view.dispatch(tr.setMeta("suggestionModeApplied", true));
    },
    // Leaves out ids and dates, which may differ between sessions that did the same: a key for
    // which the function gives undefined is not written. The pattern takes whole keys, so
    // `commentId` and `numId` are still compared.
    read: () =>
      JSON.stringify([view.state.doc, view.state.selection], (key, value) =>
        /^(revisionId|id|date)$/.test(key) && value !== 1 ? undefined : value,
      ),
  };
}

const compose = (text: string) =>
  cdp().send("Input.imeSetComposition", {
    text,
    selectionStart: text.length,
    selectionEnd: text.length,
  });
