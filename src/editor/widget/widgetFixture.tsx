import { flushSync } from "react-dom";
import { expect } from "vitest";
import { unzipDocx } from "../../model/read/docxPackage";
import { openRoot } from "../../ui/rootFixture";
import { DocxEditor } from "./DocxEditor";
import type { DocxEditorHandle } from "./DocxEditorHandle";
import type { DocxEditorProps } from "./DocxEditorProps";

// For tests: an editor on the screen until the test ends, and what an author does with it.

export const paragraph = (text: string) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`;

export async function openWidget(props: DocxEditorProps) {
  const { element, root } = await openRoot();
  const editor: { current: DocxEditorHandle | null } = { current: null };
  const show = (newest: DocxEditorProps) =>
    flushSync(() => root.render(<DocxEditor ref={editor} {...newest} />));
  show(props);
  return {
    element,
    show,
    get handle() {
      if (!editor.current) throw new Error("The editor is not there.");
      return editor.current;
    },
    seesText: (text: string) =>
      expect
        .poll(() => element.querySelector(".layout-page")?.textContent, { timeout: 30_000 })
        .toContain(text),
    /** Until what was typed has been reported, and the next change is one of its own. */
    pause: () => new Promise((resolve) => setTimeout(resolve, 800)),
    /** The parts of a saved document, by their paths. */
    async save() {
      const bytes = await editor.current?.save();
      return bytes ? (await unzipDocx(bytes)).allXml : null;
    },
  };
}
