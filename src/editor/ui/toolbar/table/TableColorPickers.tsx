/*
 * Fits the general colour picker to the two colours of a table, its borders and the fill of its
 * cells. Both take onAction out of the props, pass the others on, and turn the picker's answer
 * into a table action with hex digits.
 */
import type { ColorValue } from "../../../../model/formatting";
import type { Theme } from "../../../../model/theme";
import type { TableAction } from "../../commands/tableCommands";
import { withoutHash } from "../../options/colors";
import { AdvancedColorPicker } from "../../pickers/AdvancedColorPicker";

interface TableColorPickerProps {
  onAction: (action: TableAction) => void;
  disabled?: boolean;
  theme?: Theme | null;
  /** Six hex digits. */
  value?: string;
}

/** Borders keep plain colours: one of the theme is stored as it looks now. */
export const TableBorderColorPicker = ({ onAction, ...picker }: TableColorPickerProps) => (
  <AdvancedColorPicker
    mode="border"
    title="Border Color"
    {...picker}
    onChange={({ rgb, auto }: ColorValue) => {
      // Automatic becomes plain black. A colour with neither auto nor rgb sends no action.
      const color = auto ? "000000" : rgb;
      if (color) onAction({ type: "borderColor", color: withoutHash(color) });
    }}
  />
);

/**
 * Here the picker answers with a string; "none" becomes null, which takes the fill away.
 */
export const TableCellFillPicker = ({ onAction, ...picker }: TableColorPickerProps) => (
  <AdvancedColorPicker
    mode="highlight"
    title="Cell Fill Color"
    icon="format_color_fill"
    autoLabel="No fill"
    {...picker}
    onChange={(color) =>
      onAction({ type: "cellFillColor", color: color === "none" ? null : withoutHash(color) })
    }
  />
);
