import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import {
  findTextChange,
  isWordIntact,
  moveRange,
  type TextChange,
  type TextRange,
} from "../text/textChange";
import { BoxPainter } from "./BoxPainter";
import { listBoxes } from "./listBoxes";
import type { Draw, DrawLines } from "./PaintedPages";
import type { PaintedText } from "./PaintedTextReader";
import { type PlacedRange, RangeIndex } from "./RangeIndex";

/** Boxes of one id are hovered and selected together. */
export interface MarkedRange extends TextRange {
  id: string;
}

export interface BoxState {
  isHovered: boolean;
  isSelected: boolean;
}

export interface BoxLayerProps<Range extends MarkedRange> {
  /** In any order. To be the same list until there are others: a new one is sorted. */
  ranges: readonly Range[];
  /** The document in which the ranges were found: with `view`, they follow what is written. */
  itemsDoc?: Node | null;
  view?: EditorView;
  /** The ranges are words: one in which something is written is no longer marked. */
  areWords?: boolean;
  /** Gives a box its look; place and size are set. */
  dress: (box: HTMLElement, range: Range, state: BoxState) => void;
  /** Without `onHover` and `onClick` the pages below get the mouse. */
  onHover?: (id: string | null) => void;
  /** `place` is where the range stands now. */
  onClick?: (id: string, place: TextRange) => void;
}

/** The boxes of one overlay and what the mouse does on them. */
export class BoxLayer<Range extends MarkedRange> {
  private painter: BoxPainter<Range> | null = null;
  private index: RangeIndex<Range>;
  private indexed: readonly Range[];
  private hoveredId: string | null = null;
  private selectedId: string | null = null;

  /** `props` may be replaced at any time. */
  constructor(public props: BoxLayerProps<Range>) {
    this.indexed = props.ranges;
    this.index = new RangeIndex(props.ranges);
  }

  /** Gives back the function that ends it. */
  mount(element: HTMLElement): () => void {
    this.painter = new BoxPainter(element, (box, range) => {
      const isHovered = range.id === this.hoveredId;
      this.props.dress(box, range, { isHovered, isSelected: range.id === this.selectedId });
    });
    const listeners = new AbortController();
    const { signal } = listeners;
    element.addEventListener("mouseover", this.handleMouseOver, { signal });
    element.addEventListener("mouseout", () => this.hover(null), { signal });
    element.addEventListener("click", this.handleClick, { signal });
    return () => {
      listeners.abort();
      element.replaceChildren();
      this.painter = null;
    };
  }

  draw: Draw = (text) => {
    const boxes = listBoxes(text, this.findRanges(text));
    return () => this.painter?.paint(boxes);
  };

  drawLines: DrawLines = (text, lines) => {
    const boxes = listBoxes(text, this.findRanges(text));
    return () => this.painter?.paint(boxes, lines);
  };

  select(id: string | null): void {
    if (id === this.selectedId) return;
    this.selectedId = id;
    this.painter?.dressAgain();
  }

  /** Selected text has a menu of its own. */
  isForRightClick = (box: HTMLElement): boolean => {
    const { onClick, view } = this.props;
    const range = this.painter?.findRange(box);
    if (!onClick || !view || !range) return false;
    const { from, to } = this.findPlace(range);
    const { selection } = view.state;
    return selection.empty || selection.to <= from || to <= selection.from;
  };

  private findRanges(text: PaintedText): readonly PlacedRange<Range>[] {
    const { ranges, view, areWords } = this.props;
    if (ranges !== this.indexed) this.index = new RangeIndex(ranges);
    this.indexed = ranges;
    const change = this.findChange();
    const found = this.index.find(text, change);
    if (!change || !view || !areWords) return found;
    return found.filter(({ range }) => isWordIntact(range, change, view.state.doc));
  }

  /** What has happened to the text since the ranges were found. */
  private findChange(): TextChange | null {
    const { itemsDoc, view } = this.props;
    return itemsDoc && view ? findTextChange(itemsDoc, view.state.doc) : null;
  }

  private hover(id: string | null): void {
    if (id === this.hoveredId) return;
    this.hoveredId = id;
    this.painter?.dressAgain();
    this.props.onHover?.(id);
  }

  private handleMouseOver = ({ target }: MouseEvent) => {
    this.hover(this.painter?.findRange(target)?.id ?? null);
  };

  private handleClick = ({ target, detail: clickCount }: MouseEvent) => {
    const range = this.painter?.findRange(target);
    // Further clicks, and presses that have selected text, are for the pages. A key has no count.
    const hasSelected = clickCount === 1 && this.props.view?.state.selection.empty === false;
    if (!range || clickCount > 1 || hasSelected) return;
    const { id } = range;
    this.select(id === this.selectedId ? null : id);
    this.props.onClick?.(id, this.findPlace(range));
  };

  /** Where a range stands now. */
  private findPlace(range: TextRange): TextRange {
    const change = this.findChange();
    const { from, to } = (change && moveRange(range, change)) ?? range;
    return { from, to };
  }
}
