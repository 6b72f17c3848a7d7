/*
 * Lets the author pick a border width from a popup, with a sample line beside each label. The
 * chosen row sends its size as a borderWidth action, and the popup closes. Nothing marks the width
 * that holds now, as the component isn't told of it.
 */
import "./TableControls.css";
import { Button } from "../../../../ui/Button";
import { MaterialSymbol } from "../../../../ui/icons/MaterialSymbol";
import { Popup } from "../../../../ui/Popup";
import type { TableAction } from "../../commands/tableCommands";

/** `size` is eighths of a point, `thickness` the pixels of the sample. */
const WIDTH_OPTIONS = [
  { size: 4, label: "0.5 pt", thickness: 0.5 },
  { size: 8, label: "1 pt", thickness: 1 },
  { size: 12, label: "1.5 pt", thickness: 1.5 },
  { size: 16, label: "2 pt", thickness: 2 },
  { size: 24, label: "3 pt", thickness: 3 },
];

interface TableBorderWidthPickerProps {
  onAction: (action: TableAction) => void;
  disabled?: boolean;
}

export const TableBorderWidthPicker = ({ onAction, disabled }: TableBorderWidthPickerProps) => (
  <Popup
    label="Border width"
    tooltip="Border width"
    className="docx-border-widths"
    trigger={
      <Button
        variant="ghost"
        size="icon-sm"
        className="ui-tool ui-tool--opens"
        aria-label="Border width"
        data-testid="toolbar-table-border-width"
        disabled={disabled}
      >
        <MaterialSymbol name="line_weight" />
        <MaterialSymbol name="arrow_drop_down" size={14} />
      </Button>
    }
  >
    {(close) =>
      WIDTH_OPTIONS.map(({ size, label, thickness }) => (
        <button
          key={size}
          type="button"
          className="ui-menu__row"
          onClick={() => {
            // The size goes out in eighths of a point: the row "1.5 pt" sends 12, as 12 / 8 = 1.5.
            // Its sample is 1.5 pixels high, and that of "0.5 pt" is raised to 1.
            onAction({ type: "borderWidth", size });
            close();
          }}
        >
          <i style={{ height: Math.max(thickness, 1) }} />
          {label}
        </button>
      ))
    }
  </Popup>
);
