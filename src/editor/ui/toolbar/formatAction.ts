import type { ColorValue } from "../../../model/formatting";
import type { Alignment } from "../options/paragraphs";

/** What the author asks for the selected text and its paragraphs. */
export type FormatAction =
  | "bold"
  | "italic"
  | "underline"
  | "strikethrough"
  | "superscript"
  | "subscript"
  | "bulletList"
  | "numberedList"
  | "indent"
  | "outdent"
  | "clearFormatting"
  | "insertLink"
  | { type: "alignment"; value: Alignment }
  /** A font's name or a CSS list of families. */
  | { type: "fontFamily"; value: string }
  /** Points. */
  | { type: "fontSize"; value: number }
  | { type: "textColor"; value: ColorValue }
  /** Six hex digits, or "none". */
  | { type: "highlightColor"; value: string }
  /** In 240ths of a line. */
  | { type: "lineSpacing"; value: number }
  /** The id of a paragraph style. */
  | { type: "applyStyle"; value: string };
