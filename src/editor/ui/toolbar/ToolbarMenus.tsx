/*
 * Builds the File and Insert menus from the shared widget commands, and connects their entries to
 * the handlers passed in. Insert leaves out pictures and tables that are not offered, but keeps
 * page break and table of contents in the list, disabled where they cannot be inserted.
 */
import { memo } from "react";
import type { MenuEntry } from "../../../ui/menu/Menu";
import { MenuDropdown } from "../../../ui/menu/MenuDropdown";
import { describeShortcut } from "../../../ui/shortcuts";
import type { CommandLook } from "../commands/commandLook";
import { WIDGET_COMMANDS } from "../commands/widgetCommands";
import { TableGridInline } from "../pickers/TableGridInline";
import type { ToolbarActions } from "./useToolbarActions";

/**
 * A command without keys skips describeShortcut and so gets no shortcut text.
 */
const menuEntry = ({ name, icon, keys }: CommandLook) => ({
  label: name,
  icon,
  shortcut: keys && describeShortcut(keys),
});

interface FileMenuProps {
  disabled: boolean;
  onPrint: () => void;
}

export const FileMenu = memo(function FileMenu({ disabled, onPrint }: FileMenuProps) {
  const items = [{ ...menuEntry(WIDGET_COMMANDS.print), onClick: onPrint }];
  return <MenuDropdown label="File" items={items} disabled={disabled} />;
});

interface InsertMenuProps {
  disabled: boolean;
  offersImage: boolean;
  offersTable: boolean;
  canInsertPageBreak: boolean;
  canInsertTOC: boolean;
  actions: ToolbarActions;
}

/**
 * Memo helps only while the parent passes the same actions object.
 */
export const InsertMenu = memo(function InsertMenu(props: InsertMenuProps) {
  const { offersImage, offersTable, canInsertPageBreak, canInsertTOC, actions } = props;
  const items: MenuEntry[] = [];
  if (offersImage) {
    items.push({ ...menuEntry(WIDGET_COMMANDS.insertImage), onClick: actions.insertImage });
  }
  if (offersTable) {
    items.push({
      label: "Table",
      icon: "grid_on",
      // The grid reports the chosen size, such as 2 rows and 3 columns; the table is inserted
      // first, then the menu closes.
      submenuContent: (closeMenu) => (
        <TableGridInline
          onInsert={(rows, columns) => {
            actions.insertTable(rows, columns);
            closeMenu();
          }}
        />
      ),
    });
  }
  // With neither picture nor table on offer, a separator would stand at the very top.
  if (items.length > 0) items.push({ type: "separator" });
  items.push(
    {
      ...menuEntry(WIDGET_COMMANDS.insertPageBreak),
      onClick: actions.insertPageBreak,
      disabled: !canInsertPageBreak,
    },
    {
      ...menuEntry(WIDGET_COMMANDS.insertTOC),
      onClick: actions.insertTOC,
      disabled: !canInsertTOC,
    },
  );
  return <MenuDropdown label="Insert" items={items} disabled={props.disabled} />;
});
