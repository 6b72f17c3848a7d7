/*
 * Puts together the toolbar's controls for the table around the selection. The current colours
 * come from the table context, and whatever is chosen in any control leaves through the one
 * onAction. Memo spares a redraw while context, theme and callback stay the same objects.
 */
import { memo } from "react";
import { resolveColor } from "../../../../model/colors";
import type { Theme } from "../../../../model/theme";
import { ToolbarGroup } from "../../../../ui/toolbar/ToolbarGroup";
import type { ContextInTable } from "../../../schema/tables/tableContext";
import type { TableAction } from "../../commands/tableCommands";
import { withoutHash } from "../../options/colors";
import { TableBorderPicker } from "./TableBorderPicker";
import { TableBorderWidthPicker } from "./TableBorderWidthPicker";
import { TableBorderColorPicker, TableCellFillPicker } from "./TableColorPickers";
import { TableMoreDropdown } from "./TableMoreDropdown";

interface TableGroupProps {
  tableContext: ContextInTable;
  theme?: Theme | null;
  disabled: boolean;
  onAction: (action: TableAction) => void;
}

export const TableGroup = memo(function TableGroup(props: TableGroupProps) {
  const { tableContext, theme, disabled, onAction } = props;
  // The border's colour may depend on the theme, so it is resolved to hex digits for the picker;
  // without one the value stays undefined. The cell's background is passed on as it is.
  const { cellBorderColor, cellBackgroundColor } = tableContext;
  // A new object each time does no harm to the controls, since it is spread into their props.
  const shared = { disabled, onAction };
  return (
    <ToolbarGroup label="Table">
      <TableBorderPicker {...shared} />
      <TableBorderColorPicker
        {...shared}
        theme={theme}
        value={cellBorderColor && withoutHash(resolveColor(cellBorderColor, theme))}
      />
      <TableBorderWidthPicker {...shared} />
      <TableCellFillPicker {...shared} theme={theme} value={cellBackgroundColor} />
      <TableMoreDropdown {...shared} tableContext={tableContext} />
    </ToolbarGroup>
  );
});
