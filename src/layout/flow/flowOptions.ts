import type { LayoutSettings } from "../../model/document";
import type { NumberingDefinitions } from "../../model/numberingDefinitions";
import type { StyleDefinitions } from "../../model/styleDefinitions";
import type { Theme } from "../../model/theme";

/** What the flow blocks of a document depend on besides the document. */
export interface FlowOptions {
  theme?: Theme | null;
  /** For what the editing document does not take over from the styles. */
  styles?: StyleDefinitions;
  settings?: LayoutSettings;
  /** Pixels; no picture is made higher. */
  pageContentHeight?: number;
  /** The lists of the package. Without them, lists are numbered plainly and in the top level only. */
  numbering?: NumberingDefinitions;
  /** Of the table in which a paragraph stands. */
  tableStyleId?: string;
}
