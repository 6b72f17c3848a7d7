/*
 * Tests the header editor in a real browser, with true focus, keys, scrolling and clipboard HTML.
 * `open` renders it over a small page and returns the view, the callbacks it was given and a
 * reader of its text. The tests then type or click as a user would and check the document, the
 * callbacks and what reaches the page.
 */
import { AllSelection } from "prosemirror-state";
import { createRef } from "react";
import { createRoot } from "react-dom/client";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { BlockContent, HeaderFooter } from "../../../model/document";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { documentOf, styled } from "../convert/testModel";
import type { InlineHeaderFooterEditorHandle } from "./HeaderFooterSession";
import { InlineHeaderFooterEditor } from "./InlineHeaderFooterEditor";

const bold = (text: string): HeaderFooter["content"][number] => ({
  type: "paragraph",
  content: [{ type: "run", formatting: { bold: true }, content: [{ type: "text", text }] }],
});

interface Book {
  content: HeaderFooter["content"];
  styles: StyleDefinitions;
}

/** Opens the editor over the header of a page that scrolls beneath it. */
async function open({ content = [bold("Title")], styles }: Partial<Book> = {}) {
  const parent = document.body.appendChild(document.createElement("div"));
  parent.style.position = "relative";
  // The 999 pixels of filling exceed the box of 300, so the page can scroll and move the header.
  parent.innerHTML = `<div style="height: 300px; overflow: auto">
    <header style="margin: 50px 20px">Title</header><div style="height: 999px"></div>
  </div>`;
  const root = createRoot(parent.appendChild(document.createElement("div")));
  // Runs after failed tests too, so no editor is left to listen for Escape in the next one.
  onTestFinished(() => {
    root.unmount();
    parent.remove();
  });
  const editor = createRef<InlineHeaderFooterEditorHandle>();
  const heard = {
    onSave: vi.fn<(blocks: readonly BlockContent[]) => void>(),
    onClose: vi.fn<() => void>(),
  };
  // Without `styles` the editor gets no document either, and copied text then takes no definitions
  // along.
  root.render(
    <InlineHeaderFooterEditor
      ref={editor}
      headerFooter={{ type: "header", hdrFtrType: "default", content }}
      document={styles && documentOf([], { styles })}
      styles={styles}
      position="header"
      targetElement={parent.querySelector("header")!}
      parentElement={parent}
      {...heard}
    />,
  );
  // The session focuses the view in an animation frame, after rendering; keys sent earlier would
  // miss it.
  await expect.poll(() => editor.current?.getView()?.hasFocus()).toBe(true);
  const view = editor.current!.getView()!;
  // `text` reads the state anew at each call, so it shows later edits.
  return { ...heard, parent, view, text: () => view.state.doc.toString() };
}

test("Escape closes an untouched header and saves a changed one", async () => {
  const { onSave, onClose, view } = await open();
  // It gives up a sign that is being composed.
  const givenUp = { key: "Escape", isComposing: true, bubbles: true };
  // Must have no effect: had this key counted, `onClose` would have been called twice below.
  view.dom.dispatchEvent(new KeyboardEvent("keydown", givenUp));
  await userEvent.keyboard("{Escape}");
  expect([onSave, onClose].map((call) => call.mock.calls.length)).toEqual([0, 1]);
  // The callbacks are mocks that close nothing, so the same editor is still open. Typing makes it
  // changed, and Escape now saves instead of closing.
  await userEvent.keyboard("My {Escape}");
  expect(onClose).toHaveBeenCalledOnce();
  expect(onSave).toHaveBeenCalledExactlyOnceWith([bold("My Title")]);
});

test("text copied out of a header takes its style along to another book", async () => {
  const running = { styleId: "Running", type: "paragraph", rPr: { italic: true } } as const;
  const content = [styled({ styleId: "Running" }, "A Book")];
  // Both editors are open at once. The target knows no styles, so the definition found at the end
  // can only have come with the copied text.
  const source = await open({ content, styles: { styles: [running] } });
  const target = await open({ styles: { styles: [] } });
  const copied = new AllSelection(source.view.state.doc).content();
  // Goes through `transformCopied` of the one view and `transformPasted` of the other, as a real
  // copy and paste would.
  target.view.pasteHTML(source.view.serializeForClipboard(copied).dom.innerHTML);
  const [pasted] = target.view.state.doc.children;
  expect(pasted?.attrs._definitions.styles).toMatchObject([running]);
});

test("a header follows the page that scrolls, with its text and its own undo", async () => {
  const { parent, text } = await open();
  // Gives the undo at the end a step to take back.
  await userEvent.keyboard("-");
  const target = parent.querySelector("header")!;
  parent.firstElementChild!.scrollTop = 20;
  const placeOf = (element: Element) => {
    const { left, top, width } = element.getBoundingClientRect();
    return [left, top, width];
  };
  // The editor takes its new place only some time after the scrolling, hence the polling.
  await expect
    .poll(() => placeOf(parent.querySelector(".hf-inline-editor")!))
    .toEqual(placeOf(target));
  expect(text()).toBe('doc(paragraph(bold("-Title")))');

  const keysOfPage: string[] = [];
  const listenToPage = ({ key }: KeyboardEvent) => keysOfPage.push(key);
  // Listens in the bubbling phase, so it hears only the keys that the editor lets through.
  document.addEventListener("keydown", listenToPage);
  onTestFinished(() => document.removeEventListener("keydown", listenToPage));
  await userEvent.keyboard("{Control>}z{/Control}");
  expect(text()).toBe('doc(paragraph(bold("Title")))');
  // Control alone is not handled and goes on to the page; the z that undid the typing is stopped.
  expect(keysOfPage).toEqual(["Control"]);
});

test.each([
  ["Insert current page number", "PAGE"],
  ["Insert total page count", "NUMPAGES"],
])("%s goes before the selected word and looks like it", async (entry, fieldType) => {
  const { view, text } = await open();
  // Selects everything, which begins before the first paragraph; the field must still land inside
  // it.
  await userEvent.keyboard("{Control>}a{/Control}");
  await page.getByRole("button", { name: "Options" }).click();
  await page.getByRole("menuitem", { name: entry }).click();
  // The word is still there although it was selected, and the field has taken over its bold.
  expect(text()).toBe('doc(paragraph(bold(field), bold("Title")))');
  // Position 0 is before the paragraph, 1 the start of its content, where the field now stands.
  expect(view.state.doc.nodeAt(1)?.attrs).toMatchObject({
    fieldType,
    instruction: ` ${fieldType} \\* MERGEFORMAT `,
  });
  expect(page.getByRole("menu").query()).toBeNull();
  // The click moved the focus to the menu; typing must be able to go on in the text.
  expect(view.hasFocus()).toBe(true);
});
