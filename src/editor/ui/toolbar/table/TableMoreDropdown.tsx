import "./TableControls.css";
import { Button } from "../../../../ui/Button";
import { MaterialSymbol } from "../../../../ui/icons/MaterialSymbol";
import type { MenuEntry } from "../../../../ui/menu/Menu";
import { MenuButton } from "../../../../ui/menu/MenuButton";
import { tableAttrs } from "../../../schema/base/nodeAttrs";
import type { TableContext } from "../../../schema/tables/tableContext";
import type { TableAction } from "./tableAction";

interface TableMoreDropdownProps {
  onAction: (action: TableAction) => void;
  disabled?: boolean;
  tableContext?: TableContext | null;
}

export const TableMoreDropdown = ({ onAction, disabled, tableContext }: TableMoreDropdownProps) => (
  <MenuButton
    label="More table options"
    icon="more_vert"
    testId="toolbar-table-more"
    className="docx-table-menu"
    disabled={disabled}
    items={tableMenu(onAction, tableContext)}
  />
);

const SEPARATOR = { type: "separator" } as const;

function tableMenu(
  onAction: (action: TableAction) => void,
  tableContext: TableContext | null | undefined,
): MenuEntry[] {
  const table = tableContext?.isInTable ? tableContext : undefined;
  const justification = (table && tableAttrs(table.table).justification) || "left";
  const row = (label: string, icon: string, action: TableAction, isEnabled = true) => ({
    label,
    icon,
    onClick: () => onAction(action),
    disabled: !isEnabled,
  });
  const dangerous = (...args: Parameters<typeof row>) => ({ ...row(...args), isDangerous: true });
  return [
    row("Insert row above", "add", "addRowAbove"),
    row("Insert row below", "add", "addRowBelow"),
    row("Insert column left", "add", "addColumnLeft"),
    row("Insert column right", "add", "addColumnRight"),
    SEPARATOR,
    row("Merge cells", "call_merge", "mergeCells", table?.hasMultiCellSelection ?? false),
    row("Split cell", "call_split", "splitCell", table?.canSplitCell ?? false),
    SEPARATOR,
    dangerous("Delete row", "delete", "deleteRow", (table?.rowCount ?? 0) > 1),
    dangerous("Delete column", "delete", "deleteColumn", (table?.columnCount ?? 0) > 1),
    dangerous("Delete table", "delete", "deleteTable"),
    SEPARATOR,
    choiceRow(
      "Vertical alignment",
      VERTICAL_ALIGNMENTS.map(({ label, icon, align }) => ({
        label,
        icon,
        onClick: () => onAction({ type: "cellVerticalAlign", align }),
      })),
    ),
    SEPARATOR,
    choiceRow(
      "Table alignment",
      (["left", "center", "right"] as const).map((side) => ({
        label: `Align table ${side}`,
        icon: `format_align_${side}`,
        isChosen: side === justification,
        onClick: () => onAction({ type: "tableProperties", props: { justification: side } }),
      })),
    ),
    SEPARATOR,
    row("Toggle header row", "table_rows", { type: "toggleHeaderRow" }),
    row("Distribute columns evenly", "view_column", { type: "distributeColumns" }),
    row("Auto-fit to contents", "fit_width", { type: "autoFitContents" }),
    row("Toggle no-wrap", "wrap_text", { type: "toggleNoWrap" }),
    SEPARATOR,
    row("Table properties...", "settings", { type: "openTableProperties" }),
  ];
}

const VERTICAL_ALIGNMENTS = [
  { label: "Top", icon: "vertical_align_top", align: "top" },
  { label: "Middle", icon: "vertical_align_center", align: "center" },
  { label: "Bottom", icon: "vertical_align_bottom", align: "bottom" },
] as const;

interface Choice {
  label: string;
  icon: string;
  /** Absent where the menu doesn't know what holds now. */
  isChosen?: boolean;
  onClick: () => void;
}

const choiceRow = (label: string, choices: readonly Choice[]): MenuEntry => ({
  label,
  customContent: (closeMenu) => (
    <div className="docx-table-menu__choices">
      <span>{label}</span>
      {choices.map(({ label, icon, isChosen, onClick }) => (
        <Button
          key={label}
          title={label}
          aria-label={label}
          aria-pressed={isChosen}
          onClick={() => {
            onClick();
            closeMenu();
          }}
        >
          <MaterialSymbol name={icon} size={16} />
        </Button>
      ))}
    </div>
  ),
});
