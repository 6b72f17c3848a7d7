import type { EditorState, Selection } from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import type { EditorView } from "prosemirror-view";
import { IS_MAC } from "../../../ui/shortcuts";
import { findPositionOnLineAtClientX } from "../geometry/clickToPositionDom";
import { getCaretBox } from "../geometry/findCaretRun";
import { findCellPosFromPmPos } from "../geometry/findCellPosFromPmPos";
import { type LinePlace, listLines, walkLines } from "../geometry/walkLines";
import { findRunAtCaret, putCaretOnLine } from "../pipeline/caretPlace";
import type { LayoutDriver } from "../pipeline/LayoutDriver";
import { findScrollContainer, getVisibleRange } from "../pipeline/revealLine";
import { paintPagesAt } from "../pipeline/revealSelection";
import { moveCaretTo } from "./moveCaretTo";
import { countLines, type NavOutcome, recordNavDebug } from "./navDebug";

interface VerticalMove {
  step: 1 | -1;
  /** How far at least, as a share of the view: with less than all of it, no line is missed. */
  reach: number;
}

type Shift = Pick<KeyboardEvent, "shiftKey">;

const VERTICAL_MOVES = new Map<string, VerticalMove>([
  ["ArrowUp", { step: -1, reach: 0 }],
  ["ArrowDown", { step: 1, reach: 0 }],
  ["PageUp", { step: -1, reach: 0.9 }],
  ["PageDown", { step: 1, reach: 0.9 }],
]);

/** Pixels of the window, beyond either end of any line. */
const LINE_START = -1e6;
const LINE_END = 1e6;
const LINE_EDGES = new Map([
  ["Home", LINE_START],
  ["End", LINE_END],
]);
/** With the command key of a Mac, which has none of those. */
const MAC_LINE_EDGES = new Map([
  ["ArrowLeft", LINE_START],
  ["ArrowRight", LINE_END],
]);

/**
 * Moves the caret by the lines that the author sees. The browser would go by those of the off-screen
 * text, which are wrapped otherwise and stand on no pages.
 */
export class VisualLineNavigation {
  /**
   * Where in the window the caret aims on every line, so that a short one does not shift it. Holds as
   * long as nothing else is selected than what the last move selected, if that is known.
   */
  private column: { clientX: number; selection: Selection | null } | null = null;
  /** No frame has shown the last move yet. */
  private isUnseen = false;

  constructor(private readonly driver: LayoutDriver) {}

  /** False leaves the key to the toolkit. */
  handlePMKeyDown = (editorView: EditorView, event: KeyboardEvent): boolean => {
    const { key, ctrlKey, metaKey } = event;
    const move = VERTICAL_MOVES.get(key);
    if (move) {
      // Held down, the key turns no more pages than the author sees: so it stops when it is let go.
      if (event.repeat && move.reach > 0 && this.isUnseen) return true;
      this.isUnseen = true;
      requestAnimationFrame(() => {
        this.isUnseen = false;
      });
      const outcome = this.moveByLines(editorView, event, move);
      recordNavDebug(key, outcome);
      return !outcome.reason;
    }
    const isMacCommand = IS_MAC && metaKey;
    if (isMacCommand && key === "Backspace") return this.selectToLineStart(editorView);
    if (ctrlKey || (metaKey && !isMacCommand) || key === "Shift") return false;
    this.column = null;
    const edgeX = (isMacCommand ? MAC_LINE_EDGES : LINE_EDGES).get(key);
    return edgeX !== undefined && this.moveToLineEdge(editorView, event, edgeX);
  };

  /** For the key to delete it; at the start of a line within a paragraph there is nothing to delete. */
  private selectToLineStart(editorView: EditorView): boolean {
    if (!editorView.state.selection.empty) return false;
    this.moveToLineEdge(editorView, { shiftKey: true }, LINE_START);
    const { empty, $from } = editorView.state.selection;
    return empty && $from.parentOffset > 0;
  }

  private moveByLines(
    editorView: EditorView,
    event: KeyboardEvent,
    { step, reach }: VerticalMove,
  ): NavOutcome {
    const { paged } = this.driver;
    const { pagesContainer } = paged;
    if (event.ctrlKey || event.metaKey) {
      this.column = null;
      return { reason: "modifier-arrow" };
    }
    if (!pagesContainer) return { reason: "no-pages-container" };

    const { state } = editorView;
    const from = event.shiftKey ? state.selection.head : state.selection.from;
    const run = this.findRun(from);
    const line = run?.closest(".layout-line");
    const allLineCount = listLines(pagesContainer).length;
    if (allLineCount === 0) return { reason: "no-lines" };
    if (!run || !line) return { reason: "no-sticky-x", from };

    if (this.column?.selection && this.column.selection !== state.selection) this.column = null;
    const clientX = this.column?.clientX ?? getCaretBox(run, from).left;
    const scroller =
      reach > 0
        ? (paged.props.editorScrollContainerRef?.current ?? findScrollContainer(line))
        : null;
    const distance = scroller ? reach * getVisibleHeight(scroller) : 0;
    const places = walkLines(pagesContainer, { line, pos: from }, { step, clientX });
    const target = findTarget(event.shiftKey ? keepToCell(places, state) : places, line, distance);

    const indices = countLines(listLines(pagesContainer), line, step, target?.line);
    const outcome = { from, allLineCount, ...indices };
    if (!target) {
      // The browser may still go to the very end.
      this.column = { clientX, selection: null };
      const isAtEdge = indices.targetIndex < 0 || indices.targetIndex >= indices.effectiveLineCount;
      return { ...outcome, reason: isAtEdge ? "target-index-out-of-range" : "no-target-position" };
    }

    scroller?.scrollBy(0, step * distance);
    this.moveTo(target, editorView, event);
    const { selection } = editorView.state;
    this.column = { clientX, selection };
    return { ...outcome, to: selection.head, cachedIndex: indices.resolvedTargetIndex };
  }

  private moveToLineEdge(editorView: EditorView, event: Shift, clientX: number): boolean {
    const { selection } = editorView.state;
    if (event.shiftKey && selection instanceof CellSelection) return false;
    const line = this.findRun(selection.head)?.closest(".layout-line");
    const pos = line ? findPositionOnLineAtClientX(line, clientX) : null;
    if (!line || pos === null) return false;
    this.moveTo({ line, pos }, editorView, event);
    return true;
  }

  /** The painted run at one end of the selection. */
  private findRun(pos: number): Element | null {
    const { paged } = this.driver;
    // Keys can come faster than frames: then the pages do not show yet what was typed.
    if (!paged.syncCoordinator.isSafeToRender()) this.driver.relayout();
    paintPagesAt(paged, pos);
    return findRunAtCaret(paged, pos);
  }

  private moveTo({ line, pos }: LinePlace, editorView: EditorView, event: Shift): void {
    putCaretOnLine(this.driver.paged, pos, line);
    moveCaretTo(editorView, pos, event);
  }
}

/** The first place that is so many pixels of the window away from a line, or the last one there is. */
function findTarget(places: Iterable<LinePlace>, from: Element, distance: number) {
  const { top } = from.getBoundingClientRect();
  let target: LinePlace | null = null;
  for (const place of places) {
    target = place;
    if (Math.abs(place.line.getBoundingClientRect().top - top) >= distance) break;
  }
  return target;
}

/**
 * Text cannot be selected from one table cell to another, where the toolkit selects the cells, nor
 * from the text around a table into it: that is selected across.
 */
function* keepToCell(places: Iterable<LinePlace>, state: EditorState) {
  const { selection } = state;
  if (selection instanceof CellSelection) return;
  const cell = findCellPosFromPmPos(state, selection.anchor);
  for (const place of places) {
    if (findCellPosFromPmPos(state, place.pos) === cell) yield place;
    else if (cell !== null) return;
  }
}

function getVisibleHeight(scroller: HTMLElement): number {
  const { top, bottom } = getVisibleRange(scroller);
  return bottom - top;
}
