import type { ParagraphFormatting, TextFormatting } from "./formatting";
import type { TableCellFormatting, TableFormatting, TableRowFormatting } from "./table";

/** What a table style says of one part of the table, such as "firstRow" or "band1Horz". */
export type ConditionalTableStyle = Readonly<{
  type: string;
  pPr?: ParagraphFormatting;
  rPr?: TextFormatting;
  tblPr?: TableFormatting;
  trPr?: TableRowFormatting;
  tcPr?: TableCellFormatting;
}>;

export type Style = Readonly<{
  styleId: string;
  /** "paragraph", "character", "table" or "numbering". */
  type: string;
  default?: boolean;
  name?: string;
  basedOn?: string;
  next?: string;
  link?: string;
  uiPriority?: number;
  hidden?: boolean;
  semiHidden?: boolean;
  unhideWhenUsed?: boolean;
  qFormat?: boolean;
  personal?: boolean;
  pPr?: ParagraphFormatting;
  rPr?: TextFormatting;
  tblPr?: TableFormatting;
  trPr?: TableRowFormatting;
  tcPr?: TableCellFormatting;
  tblStylePr?: readonly ConditionalTableStyle[];
}>;

export type DocumentDefaults = Readonly<{ rPr?: TextFormatting; pPr?: ParagraphFormatting }>;

export type StyleDefinitions = Readonly<{
  docDefaults?: DocumentDefaults;
  latentStyles?: Readonly<{
    defLockedState: boolean;
    defSemiHidden: boolean;
    defUnhideWhenUsed: boolean;
    defQFormat: boolean;
    defUIPriority?: number;
    count?: number;
  }>;
  /** Every style with what it inherits already merged in. */
  styles: readonly Style[];
}>;
