import type { MarkName } from "../../schema/base/editorSchema";
import type { ListState } from "../options/paragraphs";

/** A mark that text has or has not; the others have a value. */
export type ToggledMark = Exclude<MarkName, "fontFamily" | "fontSize" | "highlight">;

/**
 * What the toolbar shows of the selected text, or of the text that is typed next. The empty record says that
 * nothing is known.
 */
export interface SelectionFormatting extends Partial<Record<ToggledMark, boolean>> {
  fontFamily?: string;
  /** Half-points; null where the selected text has several sizes. */
  fontSize?: number | null;
  /** With "#"; absent for a colour that only the theme knows. */
  color?: string;
  /** A name or six hex digits. */
  highlight?: string;
  alignment?: string;
  lineSpacing?: number;
  listState?: ListState;
  styleId?: string;
  /** Twips. */
  indentLeft?: number;
}
