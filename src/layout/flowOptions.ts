import type { NumberingDefinitions } from "../model/numberingDefinitions";
import type { Theme } from "../model/theme";

/** What the flow blocks of a document depend on besides the document. */
export interface FlowOptions {
  theme?: Theme | null;
  /** Pixels; no picture is made higher. */
  pageContentHeight?: number;
  /** The lists of the package. Without them, lists are numbered plainly and in the top level only. */
  numbering?: NumberingDefinitions;
}
