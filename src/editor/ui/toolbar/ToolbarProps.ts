import type { CSSProperties, ReactNode, RefObject } from "react";
import type { Style } from "../../../model/styleDefinitions";
import type { Theme } from "../../../model/theme";
import type { TableContext } from "../../schema/tables/tableContext";
import type { FormatAction } from "../commands/formatCommands";
import type { SelectionFormatting } from "../commands/selectionFormatting";
import type { TableAction } from "../commands/tableCommands";
import type { ImageWrapping, TransformValue, WrapValue } from "./image/imageOptions";

export interface ToolbarProps {
  currentFormatting?: SelectionFormatting;
  onFormat?: (action: FormatAction) => void;
  onUndo?: () => void;
  onRedo?: () => void;
  canUndo?: boolean;
  canRedo?: boolean;
  disabled?: boolean;
  className?: string;
  style?: CSSProperties;
  enableShortcuts?: boolean;
  /** Where the shortcuts work, beside the toolbar itself. */
  editorRef?: RefObject<HTMLElement | null>;
  /** Stands at the right end, where it stays in reach. */
  children?: ReactNode;
  showFontPicker?: boolean;
  showFontSizePicker?: boolean;
  showTextColorPicker?: boolean;
  showHighlightColorPicker?: boolean;
  showAlignmentButtons?: boolean;
  showListButtons?: boolean;
  showLineSpacingPicker?: boolean;
  showStylePicker?: boolean;
  documentStyles?: readonly Style[];
  theme?: Theme | null;
  /** Without it there is no File menu. */
  onPrint?: () => void;
  showPrintButton?: boolean;
  showZoomControl?: boolean;
  /** 1 is the size of the printed page. */
  zoom?: number;
  onZoomChange?: (zoom: number) => void;
  /** Gives the keyboard back to the text. */
  onRefocusEditor?: () => void;
  onInsertTable?: (rows: number, columns: number) => void;
  showTableInsert?: boolean;
  onInsertImage?: () => void;
  onInsertPageBreak?: () => void;
  onInsertTOC?: () => void;
  /** The selected picture. */
  imageContext?: ImageWrapping | null;
  onImageWrapType?: (value: WrapValue) => void;
  onImageTransform?: (value: TransformValue) => void;
  onOpenImageProperties?: () => void;
  /** The table around the selection. */
  tableContext?: TableContext | null;
  onTableAction?: (action: TableAction) => void;
}
