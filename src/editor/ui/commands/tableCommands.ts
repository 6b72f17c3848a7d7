/*
 * Describes the entries of the table menu and the border buttons as data, and finds the editor
 * command behind an action. The action types are derived from the two tables, so a new entry there
 * extends `TableAction` too. Menu entries hold a finished command, while border entries build
 * theirs from the border they are given. `findTableCommand` covers just these two kinds; the
 * actions that carry a value are not among its parameters.
 */
import type { BorderSpec } from "../../../model/formatting";
import type { EditorCommand } from "../../schema/base/extension";
import * as commands from "../../schema/commands";
import type { TablePropsUpdate } from "../../schema/tables/changeTable";
import type { ContextInTable } from "../../schema/tables/tableContext";
import type { CommandLook } from "./commandLook";

/** An entry of the table menu, and what it does to the table around the selection. */
type TableCommand = CommandLook &
  Readonly<{
    /**
     * Either form names the entry: a plain string, or an object whose `type` is the name. `nameOf`
     * reads both.
     */
    action: string | Readonly<{ type: string }>;
    icon: string;
    command: EditorCommand;
    /**
     * Tells from the table around the selection whether the entry applies. `findTableCommand` does
     * not ask it, so a caller has to.
     */
    isEnabled?: (table: ContextInTable) => boolean;
    isDangerous?: true;
  }>;

/** By the groups of the menu. */
export const TABLE_COMMANDS = {
  insert: [
    {
      action: "addRowAbove",
      name: "Insert row above",
      icon: "add",
      command: commands.addRowAbove,
    },
    {
      action: "addRowBelow",
      name: "Insert row below",
      icon: "add",
      command: commands.addRowBelow,
    },
    {
      action: "addColumnLeft",
      name: "Insert column left",
      icon: "add",
      command: commands.addColumnLeft,
    },
    {
      action: "addColumnRight",
      name: "Insert column right",
      icon: "add",
      command: commands.addColumnRight,
    },
  ],
  cells: [
    {
      action: "mergeCells",
      name: "Merge cells",
      icon: "call_merge",
      command: commands.mergeCells,
      // Needs a selection of several cells, since a single one has nothing to merge with.
      isEnabled: ({ hasMultiCellSelection }) => hasMultiCellSelection,
    },
    {
      action: "splitCell",
      name: "Split cell",
      icon: "call_split",
      command: commands.splitCell,
      isEnabled: ({ canSplitCell }) => canSplitCell,
    },
  ],
  delete: [
    {
      action: "deleteRow",
      name: "Delete row",
      icon: "delete",
      command: commands.deleteRow,
      // False for a table with one row: its last row goes only with the whole table, by
      // `deleteTable`.
      isEnabled: ({ rowCount }) => rowCount > 1,
      isDangerous: true,
    },
    {
      action: "deleteColumn",
      name: "Delete column",
      icon: "delete",
      command: commands.deleteColumn,
      // The same rule for columns: with 2 columns one may go, with 1 none.
      isEnabled: ({ columnCount }) => columnCount > 1,
      isDangerous: true,
    },
    {
      action: "deleteTable",
      name: "Delete table",
      icon: "delete",
      command: commands.deleteTable,
      isDangerous: true,
    },
  ],
  layout: [
    {
      action: { type: "toggleHeaderRow" },
      name: "Toggle header row",
      icon: "table_rows",
      command: commands.toggleHeaderRow(),
    },
    {
      action: { type: "distributeColumns" },
      name: "Distribute columns evenly",
      icon: "view_column",
      command: commands.distributeColumns(),
    },
    {
      action: { type: "autoFitContents" },
      name: "Auto-fit to contents",
      icon: "fit_width",
      command: commands.autoFitContents(),
    },
    {
      action: { type: "toggleNoWrap" },
      name: "Toggle no-wrap",
      icon: "wrap_text",
      command: commands.toggleNoWrap(),
    },
  ],
} as const satisfies Readonly<Record<string, readonly TableCommand[]>>;

/** What draws borders, in the colour and width that the author chose last. */
export const BORDER_COMMANDS = [
  {
    action: "borderAll",
    name: "All borders",
    icon: "border_all",
    draw: wholeTable(commands.setAllTableBorders),
  },
  {
    action: "borderOutside",
    name: "Outside borders",
    icon: "border_outer",
    draw: wholeTable(commands.setOutsideTableBorders),
  },
  {
    action: "borderInside",
    name: "Inside borders",
    icon: "border_inner",
    draw: wholeTable(commands.setInsideTableBorders),
  },
  { action: "borderTop", name: "Top border", icon: "border_top", draw: onlyOn("top") },
  { action: "borderBottom", name: "Bottom border", icon: "border_bottom", draw: onlyOn("bottom") },
  { action: "borderLeft", name: "Left border", icon: "border_left", draw: onlyOn("left") },
  { action: "borderRight", name: "Right border", icon: "border_right", draw: onlyOn("right") },
  {
    action: "borderNone",
    name: "No borders",
    icon: "border_clear",
    // Ignores the border, as there is nothing to draw. It returns the command itself and does not
    // run it.
    draw: () => commands.removeTableBorders,
  },
] as const satisfies readonly (CommandLook & {
  action: string;
  /**
   * Takes the border when the command is asked for, so a later choice of colour or width does not
   * change a command already built.
   */
  draw: (border: BorderSpec) => EditorCommand;
})[];

/**
 * Turns a setter that takes the border as its third argument into a function from border to
 * command. It must stay a function declaration: `BORDER_COMMANDS` calls it above while the module
 * loads, and a `const` would not be initialised by then.
 */
function wholeTable(setBorders: typeof commands.setAllTableBorders) {
  return (border: BorderSpec): EditorCommand =>
    (state, dispatch) =>
      setBorders(state, dispatch, border);
}

/**
 * Also called while the module loads, so it too relies on being hoisted.
 */
function onlyOn(side: "top" | "bottom" | "left" | "right") {
  return (border: BorderSpec) => commands.setCellBorder(side, border, true);
}

type BorderAction = (typeof BORDER_COMMANDS)[number]["action"];
/**
 * `as const` on the table keeps the literal names; without it this type would widen to any string
 * or any object with a `type`.
 */
type MenuAction = (typeof TABLE_COMMANDS)[keyof typeof TABLE_COMMANDS][number]["action"];

/** What the author asks for the table around the selection, or its selected cells. */
export type TableAction =
  | MenuAction
  | BorderAction
  /** Six hex digits. */
  | { type: "borderColor"; color: string }
  /** Eighths of a point. */
  | { type: "borderWidth"; size: number }
  /** Six hex digits, or null for none. */
  | { type: "cellFillColor"; color: string | null }
  | { type: "cellVerticalAlign"; align: "top" | "center" | "bottom" }
  | { type: "tableProperties"; props: TablePropsUpdate }
  | { type: "openTableProperties" };

/**
 * Brings both forms to a string: "addRowAbove" stays as it is, and `{ type: "toggleNoWrap" }`
 * gives "toggleNoWrap".
 */
const nameOf = (action: TableCommand["action"]) =>
  typeof action === "string" ? action : action.type;

/** What an action without a value of its own does; `border` is what the border commands draw. */
export function findTableCommand(
  action: MenuAction | BorderAction,
  border: BorderSpec,
): EditorCommand {
  // Border actions are strings, so an object action never equals one and goes on to the menu.
  const drawing = BORDER_COMMANDS.find((one) => one.action === action);
  if (drawing) return drawing.draw(border);
  // Compares names and not the actions themselves, because a caller's `{ type: "toggleNoWrap" }`
  // is another object than the one in the table. The `!` rests on the parameter's type: a name
  // found in neither table would throw here.
  return Object.values(TABLE_COMMANDS)
    .flat()
    .find((one) => nameOf(one.action) === nameOf(action))!.command;
}
