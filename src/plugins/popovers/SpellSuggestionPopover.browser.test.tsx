/*
 * Runs the spelling popover in a real browser inside a whole editor: a document is made from a
 * body of XML, opened with the spell check plugin, and its words are clicked. `Desk` plays the
 * popover's parent: it keeps the view, the rendered context and the chosen misspelling, and shows
 * the card once it has all three. `openDesk` mounts it, waits for the view, switches the checking
 * on and returns helpers that count and click the underlines.
 */
import "../../ui/theme.css";
import { TextSelection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { useEffect, useState } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import { PluginHost } from "../../editor/widget/plugins/PluginHost";
import { makeDocx } from "../../model/read/docxFixture";
import { openRoot } from "../../ui/rootFixture";
import { createSpellCheckPlugin } from "../spelling/createSpellCheckPlugin";
import type { Misspelling } from "../spelling/findMisspellings";
import { onSpellCheckSelection } from "../spelling/spellCheckSelection";
import { spellCheckService } from "../spelling/spellCheckService";
import { forceSpellCheckRescan, setSpellCheckEnabled } from "../spelling/spellCheckState";
import { SpellSuggestionPopover } from "./SpellSuggestionPopover";

/**
 * Made once outside `Desk`, so the host gets the same array at each rendering.
 */
const plugins = [createSpellCheckPlugin()];

function Desk({ book, onView }: { book: ArrayBuffer; onView: (view: EditorView) => void }) {
  const [view, setView] = useState<EditorView>();
  const [context, setContext] = useState<RenderedDomContext>();
  const [misspelling, setMisspelling] = useState<Misspelling | null>(null);
  // A press on an underline arrives by this subscription, since the overlay that emits it shares
  // no props with `Desk`.
  useEffect(() => onSpellCheckSelection(setMisspelling), []);
  // `onView` is the `resolve` of a promise, so a later call changes nothing: the first view
  // counts.
  useEffect(() => view && onView(view), [view, onView]);
  return (
    <>
      <PluginHost plugins={plugins}>
        <DocxEditor
          documentBuffer={book}
          onEditorViewReady={setView}
          onRenderedDomContextReady={setContext}
        />
      </PluginHost>
      {misspelling && context && view && (
        <SpellSuggestionPopover
          misspelling={misspelling}
          renderedDomContext={context}
          editorView={view}
          onClose={() => setMisspelling(null)}
          onIgnore={(word) => {
            spellCheckService.ignoreWord(word);
            forceSpellCheckRescan(view, word);
          }}
        />
      )}
    </>
  );
}

async function openDesk(body: string) {
  const { element, root } = await openRoot();
  const { buffer } = await makeDocx(body);
  const view = await new Promise<EditorView>((resolve) => {
    root.render(<Desk book={buffer} onView={resolve} />);
  });
  setSpellCheckEnabled(view, true);
  // A live collection, which follows the underlines as they come and go; so `sees` can poll its
  // length and the clicks find the present ones by index.
  const underlines = element.getElementsByClassName("spell-underline");
  return {
    view,
    sees: (count: number) => expect.poll(() => underlines.length).toBe(count),
    /** On the line itself, just below the letters. */
    click: (index: number) => {
      // For a box of 40 by 18 the click lands at 20, 19: in the middle, one pixel below the lower
      // edge.
      const { width = 0, height = 0 } = underlines[index]?.getBoundingClientRect() ?? {};
      return userEvent.click(underlines[index]!, { position: { x: width / 2, y: height + 1 } });
    },
    rightClick: (index: number) =>
      userEvent.click(underlines[index]!, { button: "right", force: true }),
  };
}

test("a misspelled word is mended where it stands by then, in its own look", async () => {
  // Three runs, the middle one italic, make the misspelled word a text node of its own, which is
  // read below as child 1 of the paragraph.
  const { view, sees, click, rightClick } = await openDesk(
    "<w:p><w:r><w:t>I </w:t></w:r><w:r><w:rPr><w:i/></w:rPr><w:t>recieve</w:t></w:r><w:r><w:t> a zorbly.</w:t></w:r></w:p>",
  );
  // These are "recieve" and "zorbly"; "I" and "a" have one letter and are not checked.
  await sees(2);
  await click(0);
  const suggestion = page.getByRole("button", { name: "receive", exact: true });
  await expect.element(suggestion).toBeVisible();
  // Four characters typed in front while the card is open move the word from position 3 to 7, so a
  // replacement at the old place would hit the wrong letters.
  await userEvent.keyboard("{Home}And ");
  await suggestion.click();
  const mended = view.state.doc.firstChild?.child(1);
  expect([view.state.doc.textContent, mended?.text]).toEqual([
    "And I receive a zorbly.",
    "receive",
  ]);
  expect(mended?.marks.map(({ type }) => type.name)).toContain("italic");
  await sees(1);

  // A right click on the word does the same, whatever else was selected. Then by keyboard, and what is
  // typed next stands where the press was.
  view.dispatch(view.state.tr.setSelection(TextSelection.create(view.state.doc, 1, 5)));
  // With "receive" mended, index 0 is now "zorbly".
  await rightClick(0);
  await expect.element(page.getByText("Misspelled word")).toBeVisible();
  // The arrow has to lead to "Ignore", the last button of the menu: the word stays and its
  // underline goes.
  await userEvent.keyboard("{ArrowUp}{Enter}");
  await sees(0);
  await userEvent.keyboard("so ");
  // The press in the middle of "zorbly" left the caret after "zor", so "so " goes in there.
  expect(view.state.doc.textContent).toBe("And I receive a zorso bly.");
});
