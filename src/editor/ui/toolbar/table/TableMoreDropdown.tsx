/*
 * Builds the menu with the table commands that have no control of their own in the toolbar. Its
 * entries are made anew at each drawing from the table context, which decides what is enabled and
 * which alignment is marked. Ordinary commands become rows, and the two alignments become rows of
 * small buttons. All of them end in onAction.
 */
import "./TableControls.css";
import { Button } from "../../../../ui/Button";
import { MaterialSymbol } from "../../../../ui/icons/MaterialSymbol";
import type { MenuEntry } from "../../../../ui/menu/Menu";
import { MenuButton } from "../../../../ui/menu/MenuButton";
import { tableAttrs } from "../../../schema/base/nodeAttrs";
import type { TableContext } from "../../../schema/tables/tableContext";
import { TABLE_COMMANDS, type TableAction } from "../../commands/tableCommands";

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
  // Outside a table there is nothing to ask, so table is undefined and each command with an
  // isEnabled test is switched off.
  const table = tableContext?.isInTable ? tableContext : undefined;
  // A table that names no justification counts as left, so that one of the three buttons is
  // marked.
  const justification = (table && tableAttrs(table.table).justification) || "left";
  // Makes the rows of one command group. A command without isEnabled is always enabled, and
  // isDangerous counts by being there at all, whatever its value.
  const rows = (group: keyof typeof TABLE_COMMANDS): MenuEntry[] =>
    TABLE_COMMANDS[group].map((command) => ({
      label: command.name,
      icon: command.icon,
      onClick: () => onAction(command.action),
      disabled: "isEnabled" in command && !(table && command.isEnabled(table)),
      isDangerous: "isDangerous" in command,
    }));
  return [
    ...rows("insert"),
    SEPARATOR,
    ...rows("cells"),
    SEPARATOR,
    ...rows("delete"),
    SEPARATOR,
    choiceRow(
      "Vertical alignment",
      VERTICAL_ALIGNMENTS.map(({ label, icon, align }) => ({
        label,
        icon,
        // No isChosen here, so these buttons carry no aria-pressed and claim nothing about the
        // cell.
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
    ...rows("layout"),
    SEPARATOR,
    {
      label: "Table properties...",
      icon: "settings",
      onClick: () => onAction({ type: "openTableProperties" }),
    },
  ];
}

/**
 * Declared below tableMenu, yet ready in time: tableMenu reads it when the menu is drawn, after
 * the module has loaded. The same goes for SEPARATOR and choiceRow.
 */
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

/**
 * Packs several buttons into a single menu entry. As custom content they must close the menu
 * themselves, which is why closeMenu is called after the choice.
 */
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
