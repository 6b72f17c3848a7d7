import type { Frame, Page } from "playwright";

/** The text of the open book, also where it is not painted; empty before it is there. */
export const readBook = (page: Page | Frame): Promise<string> =>
  page.evaluate(() => {
    // biome-ignore lint/suspicious/noExplicitAny: the editing toolkit keeps the document there.
    const node = (document.querySelector(".ProseMirror") as any)?.pmViewDesc?.node;
    return node?.textBetween(0, node.content.size, "\n") ?? "";
  });
