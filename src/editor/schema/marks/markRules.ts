import type { Attrs, TagParseRule } from "prosemirror-model";

/** Reads a mark from the system's own elements, before the rules for plain tags see them. */
export const classRule = (
  selector: string,
  getAttrs?: (element: HTMLElement) => Attrs,
): TagParseRule => ({ tag: selector, priority: 60, getAttrs });

/**
 * Reads a mark from an element's inline style. `read` gives the mark's attributes, or null when the
 * style does not ask for the mark.
 *
 * The toolkit's own rules for styles would also read elements that another rule has taken, such as
 * the colour and line that show a tracked change.
 */
export function styleRule(read: (element: HTMLElement) => Attrs | null): TagParseRule {
  return {
    tag: "[style]",
    // Before the rules for tags, which end the search: so a coloured link keeps its colour.
    priority: 55,
    consuming: false,
    getAttrs: (element) =>
      !element.getAttribute("class")?.startsWith("docx-") && (read(element) ?? false),
  };
}
