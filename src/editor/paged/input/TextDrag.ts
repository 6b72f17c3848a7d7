import type { Node } from "prosemirror-model";
import { inSameTable } from "prosemirror-tables";
import { findCellPosFromPmPos } from "../geometry/findCellPosFromPmPos";
import { RUN_SPANS } from "../geometry/paintedRuns";
import type { PagedView } from "../pipeline/PagedView";
import { getPositionFromMouse } from "./getPositionFromMouse";

/** Pixels that the mouse goes on beyond the text of a cell until the cell itself is selected. */
const CELL_SELECT_OVERFLOW_PX = 5;

/** Selects text from `anchor` to the mouse, and from one table cell to another whole cells. */
export class TextDrag {
  private readonly anchorCell: number | null;
  private isSelectingCells = false;
  private lastPos: number | null = null;
  /** Where the mouse went on while the position stayed the same. */
  private overflowStartX: number | null = null;

  constructor(
    private readonly paged: PagedView,
    private readonly anchor: number,
  ) {
    this.anchorCell = findCellPosFromPmPos(paged.state, anchor);
  }

  /** `target` is what the mouse is over. */
  selectTo(x: number, y: number, target: EventTarget | null): void {
    const { anchor, anchorCell } = this;
    const { editing, state } = this.paged;
    const pos = getPositionFromMouse(this.paged, x, y);
    if (!editing || !state || pos === null) return;
    const cell = findCellPosFromPmPos(state, pos);
    if (anchorCell !== null && cell !== null && areInSameTable(state.doc, anchorCell, cell)) {
      this.isSelectingCells ||= cell !== anchorCell || this.goesBeyondText(pos, x, target);
      if (this.isSelectingCells) {
        editing.setCellSelection(anchorCell, cell);
        return;
      }
    }
    editing.setSelection(anchor, pos);
  }

  private goesBeyondText(pos: number, x: number, target: EventTarget | null): boolean {
    // On a wide letter the position stays the same as well.
    const isOverText = target instanceof Element && target.closest(RUN_SPANS) !== null;
    if (pos !== this.lastPos || isOverText) {
      this.lastPos = pos;
      this.overflowStartX = null;
      return false;
    }
    this.overflowStartX ??= x;
    return Math.abs(x - this.overflowStartX) >= CELL_SELECT_OVERFLOW_PX;
  }
}

const areInSameTable = (doc: Node, one: number, other: number) =>
  inSameTable(doc.resolve(one), doc.resolve(other));
