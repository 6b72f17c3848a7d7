import type { TextFormatting } from "../../../model/formatting";

/** What no mark shows: it stays as it was read. */
type KeptAsRead = "hidden" | "effect" | "rtl" | "cs" | "styleId";

/** How a run says that it lacks what its style would give it; undefined for what every text has. */
export const LOOK_OFF: {
  [Field in Exclude<keyof TextFormatting, KeptAsRead>]: TextFormatting[Field];
} = {
  bold: false,
  boldCs: false,
  italic: false,
  italicCs: false,
  underline: { style: "none" },
  strike: false,
  doubleStrike: false,
  color: { rgb: "000000" },
  highlight: "none",
  shading: undefined,
  fontSize: undefined,
  fontSizeCs: undefined,
  fontFamily: undefined,
  vertAlign: "baseline",
  allCaps: false,
  smallCaps: false,
  emboss: false,
  imprint: false,
  shadow: false,
  emphasisMark: "none",
  outline: false,
  spacing: 0,
  position: 0,
  scale: 100,
  kerning: undefined,
};
