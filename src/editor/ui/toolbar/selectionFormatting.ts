import type { ListState } from "../options/paragraphs";

/** What the toolbar shows of the selected text. The empty record says that nothing is known. */
export interface SelectionFormatting {
  bold?: boolean;
  italic?: boolean;
  underline?: boolean;
  strike?: boolean;
  superscript?: boolean;
  subscript?: boolean;
  fontFamily?: string;
  /** Half-points. */
  fontSize?: number;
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
