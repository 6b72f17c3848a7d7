/*
 * Draws the colour cells of the picker: one grid for the theme matrix and one for the standard
 * colours. Both pass the selected colour and theme untouched to `ColorCell`, which decides whether
 * it is pressed; a click reports the whole matrix cell or just the hex.
 */
import type { ColorValue } from "../../../model/formatting";
import type { Theme } from "../../../model/theme";
import type { ThemeMatrixCell } from "../../../model/themeColorMatrix";
import { isSelectedCell, STANDARD_COLORS } from "../options/colors";

interface ColorGridProps<Choice> {
  selectedColor?: ColorValue | string;
  theme?: Theme | null;
  onSelect: (choice: Choice) => void;
}

interface ThemeColorMatrixProps extends ColorGridProps<ThemeMatrixCell> {
  /**
   * Flattened row by row into one grid. Labels become keys, so they must differ across the whole
   * matrix.
   */
  matrix: readonly (readonly ThemeMatrixCell[])[];
}

/** The colours of the document's theme, with lighter and darker ones below. */
export const ThemeColorMatrix = ({ matrix, onSelect, ...present }: ThemeColorMatrixProps) => (
  <div className="docx-color-grid">
    {matrix.flat().map((cell) => (
      <ColorCell
        key={cell.label}
        name={cell.label}
        hex={cell.hex}
        {...present}
        onClick={() => onSelect(cell)}
      />
    ))}
  </div>
);

export const StandardColorRow = ({ onSelect, ...present }: ColorGridProps<string>) => (
  <div className="docx-color-grid">
    {STANDARD_COLORS.map(({ name, hex }) => (
      <ColorCell key={hex} name={name} hex={hex} {...present} onClick={() => onSelect(hex)} />
    ))}
  </div>
);

interface ColorCellProps {
  name: string;
  /**
   * Without "#", which the cell adds for its background.
   */
  hex: string;
  selectedColor?: ColorValue | string;
  theme?: Theme | null;
  onClick: () => void;
}

/**
 * Preventing the default of mouse down keeps the focus where it was while a colour is clicked.
 */
const ColorCell = ({ name, hex, selectedColor, theme, onClick }: ColorCellProps) => (
  <button
    type="button"
    title={name}
    aria-label={name}
    aria-pressed={isSelectedCell(selectedColor, hex, theme)}
    style={{ background: `#${hex}` }}
    onMouseDown={(event) => event.preventDefault()}
    onClick={onClick}
  />
);
