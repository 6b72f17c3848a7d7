// biome-ignore-all lint/a11y/noNoninteractiveElementToInteractiveRole: one chooses in this table.
import "./TableGridInline.css";
import { type KeyboardEvent, useState } from "react";

interface TableGridInlineProps {
  /**
   * Rows come first here, though the text below the grid puts columns first: 2 rows and 3 columns
   * read "3 × 2".
   */
  onInsert: (rows: number, columns: number) => void;
  gridRows?: number;
  gridColumns?: number;
}

/**
 * Zero rows stands for no choice: no cell is marked and Enter inserts nothing.
 */
const NOTHING = { rows: 0, columns: 0 };

/** A grid over which the author sweeps, or walks with the arrow keys, to the size of a new table. */
export function TableGridInline({ onInsert, gridRows = 6, gridColumns = 6 }: TableGridInlineProps) {
  // Shared by pointer and keys, so the arrows go on from the cell last hovered.
  const [size, setSize] = useState(NOTHING);
  const { rows, columns } = size;
  const handleKey = (event: KeyboardEvent) => {
    // Holds the size each arrow would lead to, still unclamped; for other keys the lookup gives
    // undefined.
    const next = {
      ArrowUp: { rows: rows - 1, columns },
      ArrowDown: { rows: rows + 1, columns },
      ArrowLeft: { rows, columns: columns - 1 },
      ArrowRight: { rows, columns: columns + 1 },
    }[event.key];
    if (next) {
      // Returns before the event is stopped, so an ArrowLeft from column 1 still reaches the
      // elements around the grid.
      if (next.columns < 1) return; // leads back to the menu
      // In a grid of 6 rows, ArrowDown from row 6 asks for 7 and stays at 6, and ArrowUp from row
      // 1 asks for 0 and stays at 1. Columns need no lower bound after the check above.
      setSize({
        rows: Math.min(Math.max(next.rows, 1), gridRows),
        columns: Math.min(next.columns, gridColumns),
      });
    } else if (event.key === "Enter" || event.key === " ") {
      if (rows > 0) onInsert(rows, columns);
    } else return;
    // Keeps handled keys from scrolling the page or moving a surrounding menu as well.
    event.preventDefault();
    event.stopPropagation();
  };

  return (
    <div className="docx-table-grid">
      <table
        role="grid"
        aria-label="Table size selector"
        tabIndex={0}
        onFocus={() => setSize({ rows: 1, columns: 1 })}
        onBlur={() => setSize(NOTHING)}
        onKeyDown={handleKey}
        onMouseLeave={() => setSize(NOTHING)}
      >
        <tbody>
          {count(gridRows).map((row) => (
            <tr key={row}>
              {count(gridColumns).map((column) => (
                // biome-ignore lint/a11y/useKeyWithClickEvents: the keys go to the table.
                <td
                  key={column}
                  role="gridcell"
                  tabIndex={-1}
                  aria-selected={row <= rows && column <= columns}
                  onMouseEnter={() => setSize({ rows: row, columns: column })}
                  onClick={() => onInsert(row, column)}
                />
              ))}
            </tr>
          ))}
        </tbody>
      </table>
      <output>{rows > 0 ? `${columns} × ${rows}` : "Select size"}</output>
    </div>
  );
}

/** 1, 2, 3 and so on. */
const count = (length: number) => Array.from({ length }, (_, index) => index + 1);
