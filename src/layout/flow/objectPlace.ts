import { emuToPixels } from "../../model/units";
import type { ImageFlowRun, TableBlock } from "./flowBlock";

/** From the corner of the page to that of its text, in pixels. */
export interface TextCorner {
  left: number;
  top: number;
}

/** With the height that the text can have on the page. */
export interface TextBox extends TextCorner {
  height: number;
}

const NO_PAGE: TextBox = { left: 0, top: 0, height: 0 };

/** Where an object stands that has its own place, in pixels from the left and the top of the text. */
export interface ObjectPlace {
  x: number;
  y: number;
  /** Whether `y` is a height of the page; else it counts from the paragraph or the table's own place. */
  isOnPage: boolean;
}

export function placePicture(
  run: ImageFlowRun,
  contentWidth: number,
  text: TextBox = NO_PAGE,
): ObjectPlace {
  const { horizontal = { align: run.cssFloat }, vertical = {} } = run.position ?? {};
  const { x, y } = getOffset(run, text);
  const isInText = vertical.relativeTo === "paragraph" || vertical.relativeTo === "line";
  const isOnPage = !isInText && (vertical.align ?? vertical.posOffset) !== undefined;
  const room = isOnPage ? Math.max(0, text.height - run.height) : 0;
  return {
    x: alignIn(contentWidth - run.width, horizontal.align) ?? x,
    y: alignIn(room, vertical.align) ?? y,
    isOnPage,
  };
}

/** Pixels from the corner of the text to where a picture stands that tells its distances. */
export function getOffset({ position }: ImageFlowRun, corner: TextCorner) {
  const { horizontal, vertical } = position ?? {};
  return {
    x: emuToPixels(horizontal?.posOffset) - (horizontal?.relativeTo === "page" ? corner.left : 0),
    y: emuToPixels(vertical?.posOffset) - (vertical?.relativeTo === "page" ? corner.top : 0),
  };
}

/** A floating table never leaves the column, unless it is wider. */
export function placeTable(
  { floating = {}, justification }: TableBlock,
  { totalWidth, totalHeight }: { totalWidth: number; totalHeight: number },
  contentWidth: number,
  text: TextBox = NO_PAGE,
): ObjectPlace {
  const { horzAnchor, vertAnchor, tblpX, tblpY, tblpXSpec, tblpYSpec } = floating;
  const room = contentWidth - totalWidth;
  const x =
    tblpX === undefined
      ? (alignIn(room, tblpXSpec || justification) ?? 0)
      : tblpX - (horzAnchor === "page" ? text.left : 0);
  const aligned = alignIn(text.height - totalHeight, tblpYSpec);
  const y = tblpY === undefined ? aligned : tblpY - (vertAnchor === "page" ? text.top : 0);
  return {
    x: Math.max(0, Math.min(x, room)),
    y: y ?? 0,
    isOnPage: y !== undefined && vertAnchor !== "text",
  };
}

/** Of the free room, how much lies before an object that is aligned so. */
const SHARES_BEFORE = new Map([
  ["left", 0],
  ["inside", 0],
  ["top", 0],
  ["center", 0.5],
  ["right", 1],
  ["outside", 1],
  ["bottom", 1],
]);

function alignIn(room: number, alignment: string | undefined): number | undefined {
  const share = SHARES_BEFORE.get(alignment ?? "");
  return share === undefined ? undefined : room * share;
}
