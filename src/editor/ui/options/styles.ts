import type { CSSProperties } from "react";
import type { Style } from "../../../model/styleDefinitions";
import { halfPointsToPoints } from "../../../model/units";

/** A paragraph style as a picker offers it. */
export interface StyleOption {
  styleId: string;
  name: string;
  type: "paragraph";
  isDefault?: boolean;
  qFormat?: boolean;
  /** Lower ones come first. */
  priority: number;
  /** Half-points. */
  fontSize?: number;
  bold?: boolean;
  italic?: boolean;
  /** Without "#". */
  color?: string;
}

const shared = { type: "paragraph", qFormat: true } as const;

/** For a document without styles; those of a document take from here what they leave open. */
export const DEFAULT_STYLES: readonly StyleOption[] = [
  { ...shared, styleId: "Normal", name: "Normal text", priority: 0, fontSize: 22, isDefault: true },
  { ...shared, styleId: "Title", name: "Title", priority: 1, fontSize: 52, bold: true },
  { ...shared, styleId: "Subtitle", name: "Subtitle", priority: 2, fontSize: 30, color: "666666" },
  { ...shared, styleId: "Heading1", name: "Heading 1", priority: 3, fontSize: 40, bold: true },
  { ...shared, styleId: "Heading2", name: "Heading 2", priority: 4, fontSize: 32, bold: true },
  { ...shared, styleId: "Heading3", name: "Heading 3", priority: 5, fontSize: 28, bold: true },
];

const LAST_PRIORITY = 99;

/** The paragraph styles that an author may want, in the order in which they are offered. */
export function listStyleOptions(styles: readonly Style[] | undefined): readonly StyleOption[] {
  if (!styles?.length) return DEFAULT_STYLES;
  return styles
    .filter(({ type }) => type === "paragraph")
    .filter(({ qFormat, hidden, semiHidden }) => qFormat || !(hidden || semiHidden))
    .map(toStyleOption)
    .toSorted((a, b) => a.priority - b.priority);
}

function toStyleOption({ styleId, name, qFormat, uiPriority, rPr }: Style): StyleOption {
  const fallback = DEFAULT_STYLES.find((style) => style.styleId === styleId);
  return {
    type: "paragraph",
    styleId,
    name: name ?? styleId,
    qFormat,
    priority: uiPriority ?? LAST_PRIORITY,
    fontSize: rPr?.fontSize ?? fallback?.fontSize,
    bold: rPr?.bold ?? fallback?.bold,
    italic: rPr?.italic ?? fallback?.italic,
    color: rPr?.color?.rgb ?? fallback?.color,
  };
}

/** Pixels. A Map, since the ids come from files. */
export const STYLE_PREVIEW_SIZES: ReadonlyMap<string, number> = new Map([
  ["Title", 26],
  ["Subtitle", 18],
  ["Heading1", 24],
  ["Heading2", 18],
  ["Heading3", 16],
  ["Heading4", 14],
  ["Heading5", 13],
  ["Heading6", 13],
  ["Normal", 14],
]);

export const HEADING_COLOR = "#4a6c8c";

const DEFAULT_PREVIEW_POINTS = 11;
const LARGEST_PREVIEW = 20;

/** How the name of a style looks in a list. */
export function getStylePreviewCSS(style: StyleOption): CSSProperties {
  const { styleId, fontSize, bold, italic, color } = style;
  const points = fontSize ? halfPointsToPoints(fontSize) : DEFAULT_PREVIEW_POINTS;
  const pixels = Math.min(Math.max(points, DEFAULT_PREVIEW_POINTS), LARGEST_PREVIEW);
  const headingColor = styleId.startsWith("Heading") ? HEADING_COLOR : undefined;
  return {
    fontSize: STYLE_PREVIEW_SIZES.get(styleId) ?? pixels,
    lineHeight: 1.3,
    fontWeight: bold ? "bold" : undefined,
    fontStyle: italic ? "italic" : undefined,
    color: color ? `#${color}` : headingColor,
  };
}
