/*
 * Turns the names of registered commands into exports that other code can import. While the module
 * loads, `factory` asks `singletonManager` for each name and throws if there is none, so a
 * misspelt name shows at the first import and not at the first use. `command` also calls the
 * factory at once and exports the finished command. `factory` leaves the arguments to the caller,
 * and `borderCommand` takes its border when the command is run. The argument types are stated here
 * and not checked against what is registered.
 */
import type { EditorState, Transaction } from "prosemirror-state";
import type { BorderSpec, ColorValue } from "../../model/formatting";
import type { CommandFactory, EditorCommand } from "./base/extension";
import type { SideMargins, TableCellAttrs, TableRowAttrs } from "./base/nodeAttrs";
import type { makeApplyStyle } from "./paragraphs/applyStyle";
import { singletonManager } from "./schema";
import type { TableStyleData } from "./tables/applyTableStyle";
import type { setCellBorder as makeSetCellBorder } from "./tables/cellBorders";
import type { TablePropsUpdate } from "./tables/changeTable";

// The commands as toolbar, dialogs and rulers use them. They work on every document, since all
// documents share one schema. Lengths are in twips.

export const toggleBold = command("toggleBold");
export const toggleItalic = command("toggleItalic");
export const toggleUnderline = command("toggleUnderline");
export const toggleStrike = command("toggleStrike");
export const toggleSuperscript = command("toggleSuperscript");
export const toggleSubscript = command("toggleSubscript");
/**
 * Takes two calls: `setTextColor(color)` makes the command, which is then run with the state and
 * dispatch. What `command` exports is run directly.
 */
export const setTextColor = factory<[color: ColorValue]>("setTextColor");
export const clearTextColor = command("clearTextColor");
export const setHighlight = factory<[color?: string]>("setHighlight");
/**
 * In half points and not in twips: 24 makes 12 points.
 */
export const setFontSize = factory<[halfPoints: number]>("setFontSize");
export const setFontFamily = factory<[name: string]>("setFontFamily");

export const setHyperlink = factory<[href: string, tooltip?: string]>("setHyperlink");
export const removeHyperlink = command("removeHyperlink");
export const insertHyperlink =
  factory<[text: string, href: string, tooltip?: string]>("insertHyperlink");

export const setAlignment = factory<[alignment: string]>("setAlignment");
export const setLineSpacing = factory<[value: number, rule?: string]>("setLineSpacing");
export const increaseIndent = factory<[amount?: number]>("increaseIndent");
export const decreaseIndent = factory<[amount?: number]>("decreaseIndent");
export const setIndentLeft = factory<[twips: number]>("setIndentLeft");
export const setIndentRight = factory<[twips: number]>("setIndentRight");
export const setIndentFirstLine = factory<[twips: number, hanging?: boolean]>("setIndentFirstLine");
export const removeTabStop = factory<[position: number]>("removeTabStop");
/**
 * `makeApplyStyle` returns the factory and is not one itself, so the arguments are taken from its
 * result. They follow that function when its parameters change.
 */
export const applyStyle = factory<Parameters<ReturnType<typeof makeApplyStyle>>>("applyStyle");
export const generateTOC = command("generateTOC");

export const toggleBulletList = command("toggleBulletList");
export const toggleNumberedList = command("toggleNumberedList");
export const increaseListLevel = command("increaseListLevel");
export const decreaseListLevel = command("decreaseListLevel");

export const insertTable =
  factory<[rows: number, columns: number, textWidth?: number]>("insertTable");
export const addRowAbove = command("addRowAbove");
export const addRowBelow = command("addRowBelow");
export const deleteRow = command("deleteRow");
export const addColumnLeft = command("addColumnLeft");
export const addColumnRight = command("addColumnRight");
export const deleteColumn = command("deleteColumn");
export const deleteTable = command("deleteTable");
export const selectTable = command("selectTable");
export const selectRow = command("selectRow");
export const selectColumn = command("selectColumn");
export const mergeCells = command("mergeCells");
export const splitCell = command("splitCell");

/**
 * Here the imported function is the factory itself, so its own parameters count. It is imported as
 * a type only: the function that runs is the one the manager has under this name.
 */
export const setCellBorder = factory<Parameters<typeof makeSetCellBorder>>("setCellBorder");
export const removeTableBorders = command("removeTableBorders");
export const setAllTableBorders = borderCommand("setAllTableBorders");
export const setOutsideTableBorders = borderCommand("setOutsideTableBorders");
export const setInsideTableBorders = borderCommand("setInsideTableBorders");
export const setTableBorderColor = factory<[color: string]>("setTableBorderColor");
/**
 * In eighths of a point and not in twips: 12 makes 1.5 points.
 */
export const setTableBorderWidth = factory<[eighthsOfPoint: number]>("setTableBorderWidth");

export const setCellFillColor = factory<[color?: string | null]>("setCellFillColor");
export const setCellVerticalAlign =
  factory<[align: TableCellAttrs["verticalAlign"]]>("setCellVerticalAlign");
export const setCellMargins = factory<[margins: SideMargins]>("setCellMargins");
export const setCellTextDirection = factory<[direction?: string | null]>("setCellTextDirection");
/**
 * Takes no arguments but is still a factory: callers write `toggleNoWrap()` to get the command,
 * while `toggleBold` is one already.
 */
export const toggleNoWrap = factory<[]>("toggleNoWrap");
export const setRowHeight =
  factory<[height: number | null, rule?: TableRowAttrs["heightRule"]]>("setRowHeight");
export const toggleHeaderRow = factory<[]>("toggleHeaderRow");
export const distributeColumns = factory<[]>("distributeColumns");
export const autoFitContents = factory<[columnWidths?: readonly number[]]>("autoFitContents");
export const setTableProperties = factory<[props: TablePropsUpdate]>("setTableProperties");
export const applyTableStyle = factory<[style: TableStyleData]>("applyTableStyle");

/**
 * Function declarations are hoisted, so the constants above can call this one. The manager must
 * have its commands by then, or the first lookup throws and the whole module fails to load.
 */
function factory<Args extends unknown[]>(name: string): (...args: Args) => EditorCommand {
  const make: CommandFactory | undefined = singletonManager.getCommand(name);
  if (!make) throw new Error(`No extension has the command ${name}`);
  return make;
}

/**
 * The factory is called once, at load, and all callers share the command it made.
 */
function command(name: string): EditorCommand {
  return factory<[]>(name)();
}

function borderCommand(name: string) {
  const make = factory<[border?: BorderSpec]>(name);
  // The border comes after `dispatch`, so this also fits where a plain command is expected; the
  // factory then gets undefined as its border. The command is made anew for each run, since the
  // border is not known before.
  return (state: EditorState, dispatch?: (tr: Transaction) => void, border?: BorderSpec) =>
    make(border)(state, dispatch);
}
