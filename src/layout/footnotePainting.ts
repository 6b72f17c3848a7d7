/*
 * Builds the elements for the notes at the foot of a page: first the rule, then the notes in the
 * order given. The numbers and texts arrive ready to print.
 */
import { createPaintedElement, type FootnoteRenderItem } from "./paintedPage";

/** A short rule and below it the notes of a page. */
export function renderFootnoteArea(
  footnotes: readonly FootnoteRenderItem[],
  contentWidth: number,
  document: Document,
): HTMLDivElement {
  const area = createPaintedElement(document, "div", "layout-footnote-area", {
    width: `${contentWidth}px`,
  });
  // The margins of the rule add up to the 12 pixels of SEPARATOR_HEIGHT, which are reserved for it
  // on the page. Change them together.
  area.append(
    createPaintedElement(document, "div", "", {
      width: "33%",
      height: "0.5px",
      backgroundColor: "#000",
      marginTop: "6px",
      marginBottom: "6px",
    }),
    ...footnotes.map((footnote) => renderFootnote(footnote, document)),
  );
  return area;
}

function renderFootnote({ displayNumber, text }: FootnoteRenderItem, document: Document) {
  const note = createPaintedElement(document, "div", "", {
    fontSize: "10px",
    lineHeight: "1.3",
    marginBottom: "4px",
    color: "#000",
    // Keeps the note's paragraphs apart.
    whiteSpace: "pre-line",
  });
  const number = createPaintedElement(document, "sup", "", { fontSize: "7px", marginRight: "2px" });
  number.textContent = displayNumber;
  // Appended as a string, the text becomes a text node, so angle brackets in a note are printed
  // and not parsed.
  note.append(number, ` ${text}`);
  return note;
}
