import type { FlowBorder, FlowParagraphAttrs } from "./flowBlock";

type ParagraphBorders = NonNullable<FlowParagraphAttrs["borders"]>;

/** Pixels between a line below the text and the text, where there is room. */
const BOTTOM_DISTANCE = 6;

export interface BorderNeighbours {
  /** Of the paragraphs painted just before and behind this one on the page. */
  prevBorders?: ParagraphBorders;
  nextBorders?: ParagraphBorders;
  /** Pixels up to whatever stands below; absent at the foot of the page. */
  spaceToNext?: number;
}

/** Neighbours with the same borders stand in one box. */
export function applyParagraphBorders(
  { style }: HTMLElement,
  borders: ParagraphBorders,
  { prevBorders, nextBorders, spaceToNext = BOTTOM_DISTANCE }: BorderNeighbours,
): void {
  const joinsPrev = bordersFormGroup(prevBorders, borders);
  const joinsNext = bordersFormGroup(borders, nextBorders);
  const space = Math.max(0, spaceToNext);

  applyBorder(style, "top", joinsPrev ? borders.between : borders.top, 2);
  applyBorder(style, "left", borders.left, 4);
  applyBorder(style, "right", borders.right, 4);
  if (joinsNext) {
    style.paddingBottom = `${space}px`;
  } else {
    applyBorder(style, "bottom", borders.bottom, Math.min(BOTTOM_DISTANCE, space));
  }
}

/** The border lies outside the text: with the negative margin the lines stay where they belong. */
function applyBorder(
  style: CSSStyleDeclaration,
  side: "top" | "right" | "bottom" | "left",
  border: FlowBorder | undefined,
  distance: number,
): void {
  if (!border) return;
  const { width, color } = border;
  style.setProperty(`border-${side}`, `${width}px ${borderStyleToCss(border.style)} ${color}`);
  style.setProperty(`padding-${side}`, `${distance}px`);
  style.setProperty(`margin-${side}`, `${-width - distance}px`);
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
