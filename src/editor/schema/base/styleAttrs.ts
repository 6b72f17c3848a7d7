import type { ParagraphFormatting } from "../../../model/formatting";

/** What stays as it was read, since the author can't change it here. The last two have attributes of other kinds. */
type KeptAsRead =
  | "bidi"
  | "beforeAutospacing"
  | "afterAutospacing"
  | "widowControl"
  | "frame"
  | "suppressLineNumbers"
  | "suppressAutoHyphens"
  | "styleId"
  | "runProperties";

type StyleFields = Required<Omit<ParagraphFormatting, KeptAsRead>>;

/** What a style gives a paragraph, and the author can change; null where neither says anything. */
export type StyleAttrs = { -readonly [Name in keyof StyleFields]: StyleFields[Name] | null };
export type StyleAttr = keyof StyleAttrs;

/**
 * How a paragraph says that it does without what its style would give it. Of borders and tab stops it
 * names each that the style has.
 */
export const STYLE_OFF: StyleFields = {
  alignment: "left",
  spaceBefore: 0,
  spaceAfter: 0,
  lineSpacing: 240,
  lineSpacingRule: "auto",
  indentLeft: 0,
  indentRight: 0,
  indentFirstLine: 0,
  hangingIndent: false,
  numPr: { numId: 0 },
  borders: {},
  shading: { pattern: "clear", fill: { auto: true } },
  tabs: [],
  pageBreakBefore: false,
  keepNext: false,
  keepLines: false,
  contextualSpacing: false,
  // The level of body text.
  outlineLevel: 9,
};

export const STYLE_ATTRS = Object.keys(STYLE_OFF) as StyleAttr[];
