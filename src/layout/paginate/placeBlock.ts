import type { FlowBlock, ImageBlock, SectionBreakBlock, TableBlock } from "../flow/flowBlock";
import { placeTable } from "../flow/objectPlace";
import type { BlockMeasure, ImageMeasure } from "../measure/blockMeasure";
import type { ImageFragment } from "./documentLayout";
import { layoutParagraph, type ParagraphExtras } from "./layoutParagraph";
import { layoutTable } from "./layoutTable";
import { getTextBox } from "./pageSections";
import type { PageSetup, Paginator } from "./paginator";

export function placeBlock(
  block: Exclude<FlowBlock, SectionBreakBlock>,
  measure: BlockMeasure | undefined,
  paginator: Paginator,
  contentWidth: number,
  extras: ParagraphExtras,
): void {
  // A block that could not be measured has the measure of a paragraph, and a paragraph's place.
  const isUnmeasured = measure?.kind === "paragraph";
  switch (block.kind) {
    case "paragraph":
      layoutParagraph(block, measure, paginator, contentWidth, extras);
      break;
    case "table":
      if (isUnmeasured) layoutParagraph(block, measure, paginator, contentWidth);
      else if (block.floating) layoutFloatingTable(block, measure, paginator, contentWidth);
      else layoutTable(block, measure, paginator);
      break;
    case "image":
      if (isUnmeasured) layoutParagraph(block, measure, paginator, contentWidth);
      else layoutImage(block, measure, paginator);
      break;
    case "pageBreak":
      paginator.getCurrentState(); // one that begins the text leaves a page free before it
      paginator.forcePageBreak();
      break;
    case "columnBreak":
      paginator.forceColumnBreak();
      break;
  }
}

/** Stands where its position says, whole, and takes no room in the flow. */
export function layoutFloatingTable(
  block: TableBlock,
  measure: BlockMeasure | undefined,
  paginator: Paginator,
  contentWidth: number,
): void {
  if (measure?.kind !== "table") throw new Error("layoutFloatingTable: expected table measure");
  const { totalWidth, totalHeight } = measure;
  const text = getTextBox(paginator.setup);
  const { x, y, isOnPage } = placeTable(block, measure, contentWidth, text);
  const { page, cursorY } = isOnPage
    ? paginator.getCurrentState()
    : paginator.ensureFits(y + totalHeight);
  page.fragments.push({
    kind: "table",
    blockId: block.id,
    x: page.margins.left + x,
    y: y + (isOnPage ? page.margins.top : cursorY + paginator.getSpaceAbove(0)),
    width: totalWidth,
    height: totalHeight,
    pmStart: block.pmStart,
    pmEnd: block.pmEnd,
    fromRow: 0,
    toRow: block.rows.length,
    isFloating: true,
  });
}

export function layoutImage(
  block: ImageBlock,
  measure: BlockMeasure | undefined,
  paginator: Paginator,
): void {
  if (measure?.kind !== "image") throw new Error("layoutImage: expected image measure");
  if (block.anchor?.isAnchored) {
    layoutAnchoredImage(block, measure, paginator);
    return;
  }
  paginator.ensureFits(measure.height);
  paginator.addFragment(imageFragment(block, measure, 0, 0), measure.height);
}

/** Lies on the current page, behind or in front of the text, and takes no room in the flow. */
export function layoutAnchoredImage(
  block: ImageBlock,
  measure: ImageMeasure,
  paginator: Paginator,
): void {
  const state = paginator.getCurrentState();
  const x = block.anchor?.offsetH ?? paginator.getColumnX(state.columnIndex);
  const y = block.anchor?.offsetV ?? state.cursorY;
  state.page.fragments.push({
    ...imageFragment(block, measure, x, y),
    isAnchored: true,
    zIndex: block.anchor?.behindDoc ? -1 : 1,
  });
}

const imageFragment = (
  block: ImageBlock,
  { width, height }: ImageMeasure,
  x: number,
  y: number,
): ImageFragment => ({
  kind: "image",
  blockId: block.id,
  x,
  y,
  width,
  height,
  pmStart: block.pmStart,
  pmEnd: block.pmEnd,
});

/** A section that goes on below the last one takes its page as it is, if only the size is right. */
export function startSection(
  { type = "continuous" }: SectionBreakBlock,
  next: PageSetup,
  paginator: Paginator,
): void {
  const { w, h } = paginator.setup.pageSize;
  const isSameSize = next.pageSize.w === w && next.pageSize.h === h;
  paginator.startSection(next);
  if (type === "continuous" && isSameSize) return;
  const { number } = paginator.forcePageBreak().page;
  const isOdd = number % 2 === 1;
  if ((type === "evenPage" && isOdd) || (type === "oddPage" && !isOdd)) paginator.forcePageBreak();
}
