/*
 * Mounts a real editor on small pages and swaps its text for the given blocks, so that tests work
 * with painted lines.
 */
import type { Node } from "prosemirror-model";
import { expect } from "vitest";
import { openRoot } from "../../ui/rootFixture";
import { PagedEditor } from "./PagedEditor";
import type { PagedEditorHandle } from "./pipeline/PagedEditorHandle";
import type { PagedEditorProps } from "./pipeline/PagedEditorProps";

/** For tests: these blocks on painted pages with some ten lines each, until the test ends. */
export async function openPages(blocks: readonly Node[], props: Partial<PagedEditorProps> = {}) {
  const { element, root } = await openRoot();
  const editor: { current: PagedEditorHandle | null } = { current: null };
  // These leave an area of 4800 by 3200 for the text.
  const margins = { marginTop: 900, marginRight: 600, marginBottom: 900, marginLeft: 600 };
  const sectionProperties = { pageWidth: 6000, pageHeight: 5000, ...margins };
  const page = { document: null, sectionProperties, ...props };
  root.render(<PagedEditor ref={editor} {...page} />);
  // The first painted line shows that the editor is ready to be given other text.
  await expect.poll(() => element.querySelector(".layout-line")).not.toBeNull();
  const state = editor.current?.getState();
  if (!editor.current || !state) throw new Error("The editor has no text.");
  editor.current.dispatch(state.tr.replaceWith(0, state.doc.content.size, blocks));
  // Lays the new text out at once; the wait after it lets the overlays catch up before the test
  // goes on.
  editor.current.relayout();
  await drawOverlays();
  return editor.current;
}

/** Lets what is drawn over the pages follow. */
export const drawOverlays = () => new Promise((resolve) => setTimeout(resolve));
