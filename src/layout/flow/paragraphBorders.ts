import type { FlowBlock, FlowBorder, FlowParagraphAttrs } from "./flowBlock";

type ParagraphBorders = NonNullable<FlowParagraphAttrs["borders"]>;
type Side = "top" | "right" | "bottom" | "left";

export interface BorderNeighbours {
  /** Of the paragraphs painted just before and behind this one on the page. */
  prevBorders?: ParagraphBorders;
  nextBorders?: ParagraphBorders;
  /** Pixels up to whatever stands below; absent at the foot of the page. */
  spaceToNext?: number;
}

/** The lines above and below a paragraph and their distance from its text, in pixels. */
export interface BorderRoom {
  above: number;
  below: number;
}

export const NO_ROOM: BorderRoom = { above: 0, below: 0 };

/** What the borders of the block at `index` add to its height. */
export function getBorderRoom(blocks: readonly FlowBlock[], index: number): BorderRoom {
  const borders = bordersOf(blocks[index]);
  if (!borders) return NO_ROOM;
  const joinsPrev = bordersFormGroup(bordersOf(blocks[index - 1]), borders);
  const joinsNext = bordersFormGroup(borders, bordersOf(blocks[index + 1]));
  return {
    above: getThickness(joinsPrev ? borders.between : borders.top),
    below: joinsNext ? 0 : getThickness(borders.bottom),
  };
}

const bordersOf = (block: FlowBlock | undefined) =>
  block?.kind === "paragraph" ? block.attrs?.borders : undefined;

const getThickness = (border: FlowBorder | undefined) =>
  border ? border.width + (border.space ?? 0) : 0;

/**
 * Neighbours with the same borders stand in one box. The box lies outside the text, which stays
 * where it would be without; `left` and `right` say how far it is from the edges of the column.
 */
export function applyParagraphBorders(
  { style }: HTMLElement,
  borders: ParagraphBorders,
  { prevBorders, nextBorders, spaceToNext = 0 }: BorderNeighbours,
  { left, right }: { left: number; right: number },
): void {
  const joinsPrev = bordersFormGroup(prevBorders, borders);
  const joinsNext = bordersFormGroup(borders, nextBorders);
  const drawn: Record<Side, FlowBorder | undefined> = {
    top: joinsPrev ? borders.between : borders.top,
    bottom: joinsNext ? undefined : borders.bottom,
    left: borders.left,
    right: borders.right,
  };
  const insets: Record<Side, number> = { top: 0, bottom: 0, left, right };
  for (const side of ["top", "right", "bottom", "left"] as const) {
    const border = drawn[side];
    if (!border) continue;
    const line = `${border.width}px ${borderStyleToCss(border.style)} ${border.color}`;
    style.setProperty(`border-${side}`, line);
    style.setProperty(`padding-${side}`, `${border.space ?? 0}px`);
    style.setProperty(`margin-${side}`, `${insets[side] - getThickness(border)}px`);
  }
  if (joinsNext)
    style.paddingBottom = `${Math.max(0, spaceToNext - getThickness(borders.between))}px`;
}

export function bordersFormGroup(
  first: ParagraphBorders | undefined,
  second: ParagraphBorders | undefined,
): boolean {
  if (!first || !second) return false;
  const sides = ["top", "bottom", "left", "right", "between"] as const;
  return sides.every((side) => bordersEqual(first[side], second[side]));
}

export const bordersEqual = (a: FlowBorder | undefined, b: FlowBorder | undefined) =>
  a?.style === b?.style && a?.width === b?.width && a?.color === b?.color;

const CSS_STYLES = new Map(
  Object.entries({
    double: "double",
    dotted: "dotted",
    dashed: "dashed",
    dashSmallGap: "dashed",
    nil: "none",
    none: "none",
  }),
);

/** A border style of the file format as one of CSS. */
export const borderStyleToCss = (borderStyle: string) => CSS_STYLES.get(borderStyle) ?? "solid";
