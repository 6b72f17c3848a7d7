import { memo } from "react";
import type { MenuEntry } from "../../../ui/menu/Menu";
import { MenuDropdown } from "../../../ui/menu/MenuDropdown";
import { TableGridInline } from "../pickers/TableGridInline";
import type { ToolbarActions } from "./useToolbarActions";

interface FileMenuProps {
  disabled: boolean;
  onPrint: () => void;
}

export const FileMenu = memo(function FileMenu({ disabled, onPrint }: FileMenuProps) {
  const items = [{ label: "Print", icon: "print", shortcut: "Ctrl+P", onClick: onPrint }];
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

export const InsertMenu = memo(function InsertMenu(props: InsertMenuProps) {
  const { offersImage, offersTable, canInsertPageBreak, canInsertTOC, actions } = props;
  const items: MenuEntry[] = [];
  if (offersImage) items.push({ label: "Image", icon: "image", onClick: actions.insertImage });
  if (offersTable) {
    items.push({
      label: "Table",
      icon: "grid_on",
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
  if (items.length > 0) items.push({ type: "separator" });
  items.push(
    {
      label: "Page break",
      icon: "page_break",
      onClick: actions.insertPageBreak,
      disabled: !canInsertPageBreak,
    },
    {
      label: "Table of contents",
      icon: "format_list_numbered",
      onClick: actions.insertTOC,
      disabled: !canInsertTOC,
    },
  );
  return <MenuDropdown label="Insert" items={items} disabled={props.disabled} />;
});
