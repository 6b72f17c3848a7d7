/** The heights of tables and pictures on the screen, in document order. Pixels, all above 0. */
export interface RenderedBlockHeights {
  /** A table in another one is part of its height, */
  tableHeightsPx: readonly number[];
  /** and so is a picture in a table. */
  imageHeightsPx: readonly number[];
}

/** Measures what the editing view shows. */
export function collectRenderedPagewrightBlockHeights(
  root: HTMLElement | null,
): RenderedBlockHeights {
  const measure = (selector: string) =>
    Array.from(root?.querySelectorAll(selector) ?? [])
      .filter((element) => !element.parentElement?.closest("table"))
      .map((element) => element.getBoundingClientRect().height)
      .filter((height) => Number.isFinite(height) && height > 0);
  return {
    tableHeightsPx: measure("table"),
    // The toolkit keeps the ends of some lines editable with pictures of its own.
    imageHeightsPx: measure("img:not(.ProseMirror-separator)"),
  };
}
