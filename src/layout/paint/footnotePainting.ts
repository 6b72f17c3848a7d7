/*
 * Builds the footnote area of a page: a separator rule, then one element for each note. A note
 * with measured content gets an element per block, spaced by the positions from `stackBlocks`; one
 * without content shows its plain text behind the number. The text is not cut into lines here, so
 * indents, line height and tab widths have to agree with the measures, or the browser would break
 * lines elsewhere and the area would change its height.
 */
import { ptToPx, twipsToPixels } from "../../model/units";
import type { FlowBlock } from "../flow/flowBlock";
import { DEFAULT_TAB_INTERVAL_TWIPS } from "../flow/tabStops";
import { getLinesHeight } from "../measure/blockMeasure";
import { getLineIndents } from "../measure/lineIndents";
import { stackBlocks } from "../measure/stackBlocks";
import type { FootnoteRenderItem } from "../paginate/footnotes";
import { FOOTNOTE_FONT_SIZE } from "../paginate/footnotes";
import { SEPARATOR_HEIGHT } from "../paginate/noteHeights";
import { createPaintedElement } from "./paintedPage";
import { applyRunStyles } from "./runPainting";

/** Pixels. */
const RULE_WIDTH = 0.5;

/** A short rule and below it the notes of a page, as high together as the room kept free for them. */
export function renderFootnoteArea(
  footnotes: readonly FootnoteRenderItem[],
  contentWidth: number,
  document: Document,
): HTMLDivElement {
  const area = createPaintedElement(document, "div", "layout-footnote-area", {
    width: `${contentWidth}px`,
  });
  // The rule and its two margins add up to `SEPARATOR_HEIGHT`: the margins share equally what the
  // rule's own height leaves.
  area.append(
    createPaintedElement(document, "div", "", {
      width: "25%",
      height: `${RULE_WIDTH}px`,
      backgroundColor: "#000",
      margin: `${(SEPARATOR_HEIGHT - RULE_WIDTH) / 2}px 0`,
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
    whiteSpace: "pre-wrap",
  });
  const number = createPaintedElement(document, "sup", "");
  applyRunStyles(number, { kind: "text", text: "", superscript: true });
  number.textContent = displayNumber;
  if (!content) {
    note.append(number, ` ${text}`);
    return note;
  }
  const [firstBlock] = content.blocks;
  const [firstRun] = firstBlock?.kind === "paragraph" ? firstBlock.runs : [];
  // The first run holds the number. Its look is taken for the whole note, but without the raising,
  // which belongs to the number alone.
  if (firstRun?.kind === "text") applyRunStyles(note, { ...firstRun, superscript: false });
  note.append(...renderParagraphs(content, number, document));
  return note;
}

/** With the spaces between them that they were measured with. */
function renderParagraphs(
  { blocks, measures }: NonNullable<FootnoteRenderItem["content"]>,
  number: HTMLElement,
  document: Document,
): HTMLElement[] {
  const { tops, height } = stackBlocks(blocks, measures);
  // Where the lines of the paragraph before end, from the top of the note.
  let bottom = 0;
  const paragraphs = blocks.map((block, index) => {
    const measure = measures[index];
    const lines = measure?.kind === "paragraph" ? measure.lines : [];
    const { attrs = {} } = block.kind === "paragraph" ? block : {};
    const { first, following, right } = getLineIndents(attrs);
    const { tabInterval = DEFAULT_TAB_INTERVAL_TWIPS } = attrs;
    const top = tops[index] ?? bottom;
    // The space above is padding: if the lines before end at 20 and this top is 30, it is 10. In a
    // hanging note with `first` 0 and `following` 24, the margin is 24 and the indent -24, so the
    // first line starts at 0 and the others at 24.
    const paragraph = createPaintedElement(document, "div", "", {
      paddingTop: `${top - bottom}px`,
      lineHeight: `${lines[0]?.lineHeight}px`,
      marginLeft: `${following}px`,
      marginRight: `${right}px`,
      textIndent: `${first - following}px`,
      // Behind the number of a note that hangs, a tab leads to where its text hangs.
      tabSize: `${following > first ? following - first : twipsToPixels(tabInterval)}px`,
      textAlign: attrs.alignment ?? "",
    });
    bottom = top + getLinesHeight(lines);
    // The first run of all is the number.
    if (index === 0) paragraph.append(number);
    paragraph.append(...renderNoteText(block, index === 0 ? 1 : 0, document));
    return paragraph;
  });
  // What is left of `height` under the last lines goes below the last paragraph, so that the note
  // is as high as its stack.
  const last = paragraphs.at(-1);
  if (last) last.style.paddingBottom = `${height - bottom}px`;
  return paragraphs;
}

/**
 * `firstRun` is 1 for the first block, whose number already stands there as an element of its own.
 * Blocks other than paragraphs add no text.
 */
function renderNoteText(
  block: FlowBlock,
  firstRun: number,
  document: Document,
): (HTMLElement | string)[] {
  if (block.kind !== "paragraph") return [];
  return block.runs.slice(firstRun).map((run) => {
    if (run.kind === "lineBreak") return "\n";
    if (run.kind === "tab") return "\t";
    if (run.kind === "image") return "";
    const span = createPaintedElement(document, "span", "");
    // A field is styled as text too, and shows its fallback.
    applyRunStyles(span, { ...run, kind: "text", text: "" });
    span.textContent = run.kind === "field" ? run.fallback : run.text;
    return span;
  });
}
