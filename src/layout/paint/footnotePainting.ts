import { ptToPx } from "../../model/units";
import type { FlowBlock } from "../flow/flowBlock";
import type { FootnoteRenderItem } from "../paginate/footnotes";
import { FOOTNOTE_FONT_SIZE } from "../paginate/footnotes";
import { createPaintedElement } from "./paintedPage";
import { applyRunStyles } from "./runPainting";

/** A short rule and below it the notes of a page, as high together as the room kept free for them. */
export function renderFootnoteArea(
  footnotes: readonly FootnoteRenderItem[],
  contentWidth: number,
  document: Document,
): HTMLDivElement {
  const area = createPaintedElement(document, "div", "layout-footnote-area", {
    width: `${contentWidth}px`,
  });
  area.append(
    createPaintedElement(document, "div", "", {
      width: "33%",
      height: "0.5px",
      backgroundColor: "#000",
      marginTop: "6px",
      marginBottom: "5.5px",
    }),
    ...footnotes.map((footnote) => renderFootnote(footnote, document)),
  );
  return area;
}

/** The browser breaks the lines, at the places where the measured ones end. */
function renderFootnote({ displayNumber, text, content }: FootnoteRenderItem, document: Document) {
  const note = createPaintedElement(document, "div", "", {
    fontSize: `${ptToPx(FOOTNOTE_FONT_SIZE)}px`,
    color: "#000",
    // Keeps the note's paragraphs apart.
    whiteSpace: "pre-wrap",
  });
  const number = createPaintedElement(document, "sup", "", { lineHeight: "0" });
  number.textContent = displayNumber;
  if (!content) {
    note.append(number, ` ${text}`);
    return note;
  }
  const { blocks, measures } = content;
  const [measure] = measures;
  const [firstRun] = blocks[0]?.kind === "paragraph" ? blocks[0].runs : [];
  if (firstRun?.kind === "text") applyRunStyles(note, { ...firstRun, superscript: false });
  if (measure?.kind === "paragraph") note.style.lineHeight = `${measure.lines[0]?.lineHeight}px`;
  note.append(number, ...renderNoteText(blocks, document));
  return note;
}

function renderNoteText(
  blocks: readonly FlowBlock[],
  document: Document,
): (HTMLElement | string)[] {
  return blocks.flatMap((block, index) => {
    if (block.kind !== "paragraph") return [];
    // The first run is the number.
    const runs = index === 0 ? block.runs.slice(1) : block.runs;
    const pieces = runs.map((run) => {
      if (run.kind === "lineBreak") return "\n";
      if (run.kind === "tab") return "\t";
      if (run.kind === "image") return "";
      const span = createPaintedElement(document, "span", "");
      applyRunStyles(span, { ...run, kind: "text", text: "" });
      span.textContent = run.kind === "field" ? run.fallback : run.text;
      return span;
    });
    return index === 0 ? pieces : ["\n", ...pieces];
  });
}
